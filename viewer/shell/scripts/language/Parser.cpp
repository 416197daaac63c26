#include "viewer/shell/scripts/language/Parser.h"

#include <map>
#include <optional>
#include <utility>

#include "viewer/shell/scripts/language/ScriptError.h"
#include "viewer/shell/scripts/language/StandardFunctions.h"
#include "viewer/shell/scripts/language/Tokens.h"

namespace quorvel::script {
namespace {

constexpr int MaxNesting = 250;

constexpr std::pair<std::string_view, Type> Types[] = {
    {"INTEGER", Type::Integer}, {"REAL", Type::Real},     {"SINGLE", Type::Single},  {"DOUBLE", Type::Real},
    {"BOOLEAN", Type::Boolean}, {"STRING", Type::String}, {"VARIANT", Type::Variant}};

enum Precedence { Comparison, Sum, Product, Single };

struct OperatorSymbol {
  std::string_view symbol;
  Operator operation;
  Precedence precedence;
};

constexpr OperatorSymbol Operators[] = {{"=", Operator::Equal, Comparison},
                                        {"<>", Operator::NotEqual, Comparison},
                                        {"<", Operator::Less, Comparison},
                                        {"<=", Operator::LessOrEqual, Comparison},
                                        {">", Operator::Greater, Comparison},
                                        {">=", Operator::GreaterOrEqual, Comparison},
                                        {"+", Operator::Add, Sum},
                                        {"-", Operator::Subtract, Sum},
                                        {"OR", Operator::Or, Sum},
                                        {"XOR", Operator::Xor, Sum},
                                        {"*", Operator::Multiply, Product},
                                        {"/", Operator::Divide, Product},
                                        {"DIV", Operator::Div, Product},
                                        {"MOD", Operator::Mod, Product},
                                        {"AND", Operator::And, Product}};

// A list of nodes that are moved, where braces would copy whole trees.
template <class Node, class... More>
std::vector<Node> ListOf(Node first, More... more) {
  std::vector<Node> list;
  list.push_back(std::move(first));
  (list.push_back(std::move(more)), ...);
  return list;
}

// Gives a value back what it had before, when a part of the script has been read.
struct Restore {
  ~Restore() { value = before; }
  int& value;
  const int before = value;
};

class Parser {
 public:
  Parser(std::string_view source, Host& host) : tokens_(Tokenize(source)), host_(host) {}

  Program Script() {
    AnnounceRoutines();
    Body(program_.main);
    if (!Accept(";")) Accept(".");
    if (Current().kind != Token::End) Unexpected("the end of the script");
    return std::move(program_);
  }

 private:
  struct Declared {
    Variable variable;
    bool constant = false;
  };
  using Scope = std::map<std::string, Declared>;

  // Tokens

  const Token& Current() const { return tokens_[position_]; }
  bool At(std::string_view symbol) const { return Current().kind == Token::Symbol && Current().key == symbol; }
  bool Accept(std::string_view symbol) { return At(symbol) && ++position_; }

  [[noreturn]] void Unexpected(std::string_view expected) const {
    throw ScriptError(Current().line, "expected " + std::string(expected) + ", but found " + Current().written);
  }
  void Expect(std::string_view symbol) {
    if (!Accept(symbol)) Unexpected("\"" + std::string(symbol) + "\"");
  }
  const Token& Name() {
    if (Current().kind != Token::Name) Unexpected("a name");
    return tokens_[position_++];
  }
  void Nest() {
    if (++nesting_ > MaxNesting) throw ScriptError(Current().line, "too many levels inside each other");
  }

  // Declarations

  // Routines may call those that stand below them.
  void AnnounceRoutines() {
    for (position_ = 0; Current().kind != Token::End;) {
      if (!Accept("PROCEDURE") && !Accept("FUNCTION")) {
        ++position_;
        continue;
      }
      const Token& name = Name();
      if (!routines_.emplace(name.key, program_.routines.size()).second) DeclaredTwice(name);
      program_.routines.emplace_back().name = name.written;
    }
    position_ = 0;
  }

  [[noreturn]] static void DeclaredTwice(const Token& name) {
    throw ScriptError(name.line, name.written + " is declared twice");
  }

  bool InRoutine() const { return routine_ != &program_.main; }

  Variable Declare(const Token& name, Type type, bool constant = false) {
    const Variable variable{InRoutine(), routine_->variables.size(), type};
    Scope& scope = InRoutine() ? locals_ : globals_;
    const bool namesRoutine = !InRoutine() && routines_.contains(name.key);
    if (namesRoutine || !scope.emplace(name.key, Declared{variable, constant}).second) DeclaredTwice(name);
    routine_->variables.push_back(type);
    return variable;
  }

  Type TypeName() {
    Expect(":");
    for (const auto& [name, type] : Types)
      if (Current().kind == Token::Name && Current().key == name) return ++position_, type;
    Unexpected("integer, real, single, double, boolean, string or variant");
  }

  // a, b: type
  void Variables() {
    std::vector<Token> names;
    do names.push_back(Name());
    while (Accept(","));
    const Type type = TypeName();
    for (const Token& name : names) Declare(name, type);
  }

  void Constant() {
    const Token& name = Name();
    const Type type = At(":") ? TypeName() : Type::Variant;
    Expect("=");
    Statement setting{.kind = Statement::Assignment, .line = name.line, .values = ListOf(Formula())};
    setting.variable = Declare(name, type, true);
    routine_->body.body.push_back(std::move(setting));
  }

  void RoutineDeclaration() {
    const bool function = tokens_[position_++].key == "FUNCTION";
    const Token& name = Name();
    routine_ = &program_.routines[routines_.at(name.key)];
    if (Accept("(") && !Accept(")")) {
      do {
        Accept("CONST");
        Variables();
      } while (Accept(";"));
      Expect(")");
    }
    routine_->parameters = routine_->variables.size();
    routine_->function = function;
    if (function) {
      const Variable result = Declare({Token::Name, name.line, "Result", "RESULT"}, TypeName());
      resultByName_.emplace(name.key, Declared{result});
    }
    Expect(";");
    Body(*routine_);
    Expect(";");
    routine_ = &program_.main;
    locals_.clear();
    resultByName_.clear();
  }

  void Body(Routine& routine) {
    while (!At("BEGIN")) {
      if (At("VAR") || At("CONST")) {
        const bool constants = tokens_[position_++].key == "CONST";
        do {
          constants ? Constant() : Variables();
          Expect(";");
        } while (Current().kind == Token::Name);
      } else if ((At("PROCEDURE") || At("FUNCTION")) && !InRoutine()) {
        RoutineDeclaration();
      } else {
        Unexpected("\"BEGIN\"");
      }
    }
    routine.body.line = Current().line;
    routine.body.body.push_back(OneStatement());
  }

  const Declared* Find(const Token& name) const {
    for (const Scope* scope : {&locals_, &globals_})
      if (const auto found = scope->find(name.key); found != scope->end()) return &found->second;
    return nullptr;
  }

  // The variable that an assignment to the name sets, if any.
  std::optional<Variable> Target(const Token& name) const {
    const Declared* declared = Find(name);
    if (!declared && resultByName_.contains(name.key)) declared = &resultByName_.at(name.key);
    if (!declared) return std::nullopt;
    if (declared->constant) throw ScriptError(name.line, name.written + " is a constant");
    return declared->variable;
  }

  // Expressions

  Expression Formula(Precedence precedence = Comparison) {
    if (precedence == Single) return Factor();
    const Restore level{nesting_};
    const auto operand = [&] { return Formula(static_cast<Precedence>(precedence + 1)); };
    Expression left = operand();
    for (bool first = true; const auto operation = AcceptOperator(precedence); first = false) {
      if (precedence == Comparison && !first) throw ScriptError(Current().line, BracketsNeeded);
      Nest();
      left = Operation(*operation, std::move(left), operand());
    }
    return left;
  }

  std::optional<Operator> AcceptOperator(Precedence precedence) {
    for (const OperatorSymbol& entry : Operators)
      if (entry.precedence == precedence && Accept(entry.symbol)) return entry.operation;
    return std::nullopt;
  }

  static Expression Operation(Operator operation, Expression left, Expression right) {
    const int line = right.line;
    return {.kind = Expression::Operation,
            .line = line,
            .operands = ListOf(std::move(left), std::move(right)),
            .operation = operation};
  }

  Expression Factor() {
    const Restore level{nesting_};
    Nest();
    const int line = Current().line;
    if (Current().kind == Token::Literal)
      return {.kind = Expression::Literal, .line = line, .value = tokens_[position_++].value};
    if (Current().kind == Token::Name) {
      const Token& name = Name();
      return Use(name, ArgumentList());
    }
    if (Accept("NOT")) return {Expression::Negation, line, ListOf(Factor())};
    if (Accept("-")) return Operation(Operator::Subtract, {Expression::Literal, line}, Factor());
    if (Accept("+")) return Factor();
    if (!Accept("(")) Unexpected("a value");
    Expression inner = Formula();
    Expect(")");
    return inner;
  }

  std::vector<Expression> ArgumentList() {
    std::vector<Expression> arguments;
    if (!Accept("(") || Accept(")")) return arguments;
    do arguments.push_back(Formula());
    while (Accept(","));
    Expect(")");
    return arguments;
  }

  Expression Use(const Token& name, std::vector<Expression> arguments) {
    Expression use{Expression::OutsideCall, name.line, std::move(arguments)};
    if (const Declared* declared = Find(name)) {
      if (!use.operands.empty()) throw ScriptError(name.line, name.written + " takes no arguments");
      use.kind = Expression::Read;
      use.variable = declared->variable;
    } else if (routines_.contains(name.key)) {
      use.kind = Expression::RoutineCall;
      use.routine = routines_.at(name.key);
    } else {
      use.getter = StandardFunction(name.written);
      if (!use.getter) use.getter = host_.jvInterpretGetValue(name.written);
    }
    return use;
  }

  // Statements

  Statement OneStatement() {
    const Restore level{nesting_};
    Nest();
    const int line = Current().line;
    Statement statement = Current().kind == Token::Name ? AssignmentOrCall()
                          : Accept("BEGIN")             ? StatementsUpTo("END")
                          : Accept("IF")                ? If()
                          : Accept("FOR")               ? For()
                          : Accept("WHILE")             ? While()
                          : Accept("REPEAT")            ? Repeat()
                          : Accept("CASE")              ? Case()
                          : Accept("BREAK")             ? Jump(Statement::Break)
                          : Accept("CONTINUE")          ? Jump(Statement::Continue)
                          : Accept("EXIT")              ? Jump(Statement::Exit)
                                                        : Statement{};
    statement.line = line;
    return statement;
  }

  Statement StatementsUpTo(std::string_view closing) {
    Statement block{.line = Current().line};
    do block.body.push_back(OneStatement());
    while (Accept(";"));
    if (!Accept(closing)) Unexpected("\";\" or \"" + std::string(closing) + "\"");
    return block;
  }

  Statement AssignmentOrCall() {
    const Token& name = Name();
    std::vector<Expression> values = ArgumentList();
    if (!Accept(":=")) return {.kind = Statement::Call, .values = ListOf(Use(name, std::move(values)))};
    const auto variable = values.empty() ? Target(name) : std::nullopt;
    values.push_back(Formula());
    if (variable) return {.kind = Statement::Assignment, .values = std::move(values), .variable = *variable};
    Setter setter = host_.jvInterpretSetValue(name.written);
    if (!setter) setter = [name](Arguments, const Value&) { throw std::runtime_error(NoVariable(name)); };
    return {.kind = Statement::HostStore, .values = std::move(values), .setter = std::move(setter)};
  }

  static std::string NoVariable(const Token& name) { return name.written + " is not a declared variable"; }

  Statement If() {
    Statement choice{.kind = Statement::If, .values = ListOf(Formula())};
    Expect("THEN");
    choice.body.push_back(OneStatement());
    if (Accept("ELSE")) choice.body.push_back(OneStatement());
    return choice;
  }

  std::vector<Statement> LoopBody() {
    const Restore outer{loops_};
    ++loops_;
    Expect("DO");
    return ListOf(OneStatement());
  }

  Statement For() {
    const Token& name = Name();
    const auto counter = Target(name);
    if (!counter) throw ScriptError(name.line, NoVariable(name));
    Expect(":=");
    Statement loop{.kind = Statement::For, .values = ListOf(Formula()), .variable = *counter};
    if (Accept("DOWNTO"))
      loop.step = -1;
    else
      Expect("TO");
    loop.values.push_back(Formula());
    loop.body = LoopBody();
    return loop;
  }

  Statement While() { return {.kind = Statement::While, .values = ListOf(Formula()), .body = LoopBody()}; }

  Statement Repeat() {
    const Restore outer{loops_};
    ++loops_;
    Statement loop{.kind = Statement::Repeat, .body = ListOf(StatementsUpTo("UNTIL"))};
    loop.values.push_back(Formula());
    return loop;
  }

  Statement Branch() {
    Statement branch{.kind = Statement::Branch, .line = Current().line};
    do {
      branch.values.push_back(Formula());
      branch.values.push_back(Accept("..") ? Formula() : branch.values.back());
    } while (Accept(","));
    Expect(":");
    branch.body.push_back(OneStatement());
    return branch;
  }

  Statement Case() {
    Statement choice{.kind = Statement::Case, .values = ListOf(Formula())};
    Expect("OF");
    do choice.body.push_back(Branch());
    while (Accept(";") && !At("ELSE") && !At("END"));
    if (Accept("ELSE"))
      choice.body.push_back({.kind = Statement::Branch, .body = ListOf(StatementsUpTo("END"))});
    else
      Expect("END");
    return choice;
  }

  Statement Jump(Statement::Kind kind) {
    const Token& word = tokens_[position_ - 1];
    if (kind != Statement::Exit && loops_ == 0) throw ScriptError(word.line, word.written + " stands in no loop");
    if (Accept("(")) Expect(")");
    return {kind};
  }

  const std::vector<Token> tokens_;
  std::size_t position_ = 0;
  Host& host_;

  Program program_;
  Routine* routine_ = &program_.main;  // the one that is being read
  std::map<std::string, std::size_t> routines_;
  Scope globals_, locals_;
  Scope resultByName_;  // an assignment to a function's own name sets its result
  int nesting_ = 0, loops_ = 0;
};

}  // namespace

Program Parse(std::string_view source, Host& host) { return Parser(source, host).Script(); }

}  // namespace quorvel::script
