#include "viewer/shell/mapcontrol/dialogs/SpecialStyleDialog.h"

#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/dialogs/AtMouse.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {

// The form edits a copy at once, so that the controls can follow it.
bool TDlgSetSLDStyle::execute(TSpecialDefinitions& item) {
  TSpecialDefinitions edited = item;
  const auto isItem = [&] { return edited.ItemType == itNormalItem; };
  const auto outlined = [&] { return edited.Drawoutline; };
  const auto outlined3D = [&] { return edited.DrawOutline3D; };
  Form form;
  auto* percent = Label("l_alpha3D");
  auto& lineStyle = LineStyleChoice(form, "cb_outlineDrawStyle", edited.OutlineStyle);
  auto& fillStyle = FillStyleChoice(form, "cb_FillStyle", edited.DrawingStyle);
  auto* identity = RollOut("Code, Label and Itemtype",
                           {{"Code:", form.Whole("e_ID", edited.ID).EnabledIf(isItem)},
                            {"Label:", form.Text("e_name", edited.Name)},
                            {"Type:", form.Choice("cb_ItemType", {"Item", "Header"}, edited.ItemType).Updates()},
                            {"Group:", form.Text("e_group", edited.group).EnabledIf(isItem)}});
  auto* style2D =
      RollOut("Drawing style 2D maps",
              {{"Color:", form.Colour("col_color2d", edited.Color).Updates()},
               {"Fillstyle:", fillStyle},
               {form.Check("cb_Drawoutline", "Draw element outlines:", edited.Drawoutline).Updates()},
               {"Line width:", form.Whole("E_outlineWidth", edited.OutlineWidth).EnabledIf(outlined), "pt"},
               {"Line color:", form.Colour("col_outlinecolor", edited.OutlineColor).Updates().EnabledIf(outlined)},
               {"Line style:", lineStyle}});
  auto* style3D =
      RollOut("Drawing style 3D maps",
              {{"Color:", form.Colour("col_color3D", edited.Color3D)},
               {"Transparency:", form.Slider("tb_Alpha", Scaled(edited.transparency3D, 100), 0, 100, percent), percent},
               {form.Check("cb_DrawOutline3D", "Draw cube outlines", edited.DrawOutline3D).Updates()},
               {"Line width:", form.Whole("e_Outline3dWidth", edited.OutlineWidth3D).EnabledIf(outlined3D), "pt"},
               {"Line color:", form.Colour("col_Outline3DColor", edited.OutlineColor3D).EnabledIf(outlined3D)}});
  form.OnUpdate = [&] {
    form.Store();
    style2D->setVisible(isItem());
    style3D->setVisible(isItem());
    ShowFillStyles(fillStyle, edited.Color);
    ShowLineStyles(lineStyle, edited.OutlineColor);
  };
  const Items content{identity, Named("rol_2D", style2D), Named("rol_3D", style3D)};
  if (!RunAboveMouse(form, "TDlgSetSLDStyle", "Set Specials drawing style", content, form.OnUpdate)) return false;
  item = edited;
  return true;
}

}  // namespace quorvel
