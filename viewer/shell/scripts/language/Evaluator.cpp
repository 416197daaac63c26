#include "viewer/shell/scripts/language/Evaluator.h"

#include "viewer/shell/scripts/language/Parser.h"
#include "viewer/shell/scripts/language/ScriptError.h"

namespace quorvel::script {
namespace {

// What keeps a script within the viewer's stack and memory.
#ifdef __SANITIZE_ADDRESS__
constexpr int MaxDepth = 1000;  // the sanitizer's guards make a level several times as large
#else
constexpr int MaxDepth = 4000;  // statements and expressions inside each other, through all calls
#endif
constexpr std::size_t MaxValues = 10000;

constexpr int StatementsBetweenQuestions = 8;

// How a statement has ended.
enum class Flow { Next, Break, Continue, Exit };

class Evaluator {
 public:
  Evaluator(const Program& program, Host& host) : program_(program), host_(host) {}

  void Run() try { Enter(program_.main, 0); } catch (const std::runtime_error& failure) {
    throw ScriptError(line_, failure.what());
  }

 private:
  struct Level {
    explicit Level(int& depth) : depth(depth) {
      if (++depth > MaxDepth) throw std::runtime_error("too many calls inside each other");
    }
    ~Level() { --depth; }
    int& depth;
  };

  Value& At(const Variable& variable) { return stack_[(variable.local ? frame_ : 0) + variable.index]; }

  void Assign(const Variable& variable, Value value) { At(variable) = Converted(std::move(value), variable.type); }

  void ExpectRoomFor(std::size_t values) const {
    if (stack_.size() + values > MaxValues) throw std::runtime_error("too many variables at a time");
  }

  // Puts the values on the stack and returns where they begin.
  std::size_t PushAll(const std::vector<Expression>& expressions) {
    const std::size_t first = stack_.size();
    ExpectRoomFor(expressions.size());
    for (const Expression& expression : expressions) stack_.push_back(Evaluate(expression));
    return first;
  }

  // Runs a routine whose arguments lie on the stack from `first` on.
  Value Enter(const Routine& routine, std::size_t first) {
    ExpectArguments(routine.name, stack_.size() - first, routine.parameters);
    ExpectRoomFor(routine.variables.size());
    stack_.resize(first + routine.variables.size());
    for (std::size_t n = 0; n < routine.variables.size(); ++n)
      stack_[first + n] = Converted(std::move(stack_[first + n]), routine.variables[n]);
    const std::size_t outerFrame = std::exchange(frame_, first);
    Execute(routine.body);
    frame_ = outerFrame;
    return routine.function ? std::move(stack_[first + routine.parameters]) : Value{};
  }

  Value Call(const Expression& call) {
    const std::size_t first = PushAll(call.operands);
    line_ = call.line;
    Value result = call.kind == Expression::RoutineCall ? Enter(program_.routines[call.routine], first)
                                                        : call.getter(Arguments(stack_).subspan(first));
    stack_.resize(first);
    line_ = call.line;
    return result;
  }

  Value Operate(const Expression& expression) {
    const Value left = Evaluate(expression.operands[0]);
    if (const bool* decided = std::get_if<bool>(&left))
      if (expression.operation == (*decided ? Operator::Or : Operator::And)) return left;
    const Value right = Evaluate(expression.operands[1]);
    line_ = expression.line;
    // What remains of "(a > 1) and a < 2" when the first side has decided.
    if (expression.operation >= Operator::Equal &&
        ((IsCalculatedTruth(expression.operands[0], left) && IsNumber(right)) ||
         (IsCalculatedTruth(expression.operands[1], right) && IsNumber(left))))
      throw std::runtime_error(BracketsNeeded);
    return Apply(expression.operation, left, right);
  }

  static bool IsCalculatedTruth(const Expression& source, const Value& value) {
    return std::holds_alternative<bool>(value) && source.kind == Expression::Operation;
  }

  Value Negate(const Expression& negation) {
    const Value value = Evaluate(negation.operands[0]);
    line_ = negation.line;
    return Not(value);
  }

  Value Evaluate(const Expression& expression) {
    const Level level(depth_);
    switch (expression.kind) {
      case Expression::Literal:
        return expression.value;
      case Expression::Read:
        return At(expression.variable);
      case Expression::Negation:
        return Negate(expression);
      case Expression::Operation:
        return Operate(expression);
      case Expression::RoutineCall:
      case Expression::OutsideCall:
        break;
    }
    return Call(expression);
  }

  bool Holds(const Expression& condition) {
    line_ = condition.line;
    return AsBoolean(Evaluate(condition));
  }

  Flow Block(const Statement& block) {
    for (const Statement& statement : block.body)
      if (const Flow flow = Execute(statement); flow != Flow::Next) return flow;
    return Flow::Next;
  }

  void StoreAtHost(const Statement& statement) {
    const std::size_t first = PushAll(statement.values);
    line_ = statement.line;
    statement.setter(Arguments(stack_).subspan(first, statement.values.size() - 1), stack_.back());
    stack_.resize(first);
  }

  // Runs the body of a loop for as long as `again` says.
  Flow Loop(const Statement& loop, auto again) {
    for (bool first = true; again(first); first = false) {
      const Flow flow = Execute(loop.body[0]);
      if (flow == Flow::Exit) return flow;
      if (flow == Flow::Break) break;
    }
    return Flow::Next;
  }

  Flow For(const Statement& loop) {
    Whole counter = AsWhole(Evaluate(loop.values[0]));
    const Whole last = AsWhole(Evaluate(loop.values[1]));
    if (loop.step > 0 ? counter > last : counter < last) return Flow::Next;
    return Loop(loop, [&](bool first) {
      if (!first && counter == last) return false;
      if (!first) counter += loop.step;
      Assign(loop.variable, counter);
      return true;
    });
  }

  bool Covers(const Statement& branch, const Value& value) {
    for (std::size_t n = 0; n < branch.values.size(); n += 2)
      if (AsBoolean(Apply(Operator::GreaterOrEqual, value, Evaluate(branch.values[n]))) &&
          AsBoolean(Apply(Operator::LessOrEqual, value, Evaluate(branch.values[n + 1]))))
        return true;
    return branch.values.empty();
  }

  Flow Case(const Statement& choice) {
    const Value value = Evaluate(choice.values[0]);
    for (const Statement& branch : choice.body)
      if (Covers(branch, value)) return Block(branch);
    return Flow::Next;
  }

  Flow Execute(const Statement& statement) {
    const Level level(depth_);
    line_ = statement.line;
    if (++statements_ % StatementsBetweenQuestions == 0 && host_.StopRequested())
      throw std::runtime_error("Esc was pressed");
    switch (statement.kind) {
      case Statement::Block:
      case Statement::Branch:
        return Block(statement);
      case Statement::Call:
        Evaluate(statement.values[0]);
        break;
      case Statement::Assignment:
        Assign(statement.variable, Evaluate(statement.values[0]));
        break;
      case Statement::HostStore:
        StoreAtHost(statement);
        break;
      case Statement::If:
        if (Holds(statement.values[0])) return Execute(statement.body[0]);
        return statement.body.size() > 1 ? Execute(statement.body[1]) : Flow::Next;
      case Statement::For:
        return For(statement);
      case Statement::While:
        return Loop(statement, [&](bool) { return Holds(statement.values[0]); });
      case Statement::Repeat:
        return Loop(statement, [&](bool first) { return first || !Holds(statement.values[0]); });
      case Statement::Case:
        return Case(statement);
      case Statement::Break:
        return Flow::Break;
      case Statement::Continue:
        return Flow::Continue;
      case Statement::Exit:
        return Flow::Exit;
    }
    return Flow::Next;
  }

  const Program& program_;
  Host& host_;
  std::vector<Value> stack_;  // the script's variables, then those of each running routine, and waiting arguments
  std::size_t frame_ = 0;     // where those of the innermost routine begin
  int depth_ = 0, line_ = 1;
  unsigned statements_ = 0;
};

}  // namespace

void RunScript(std::string_view source, Host& host) {
  const Program program = Parse(source, host);
  Evaluator(program, host).Run();
}

}  // namespace quorvel::script
