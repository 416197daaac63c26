#pragma once

#include <vector>

#include "viewer/shell/scripts/language/Host.h"
#include "viewer/shell/scripts/language/Operators.h"

namespace quorvel::script {

// A script as the parser leaves it: a tree in which every name has been looked up.

// Where a variable lies: among those of the script, or among those of the running routine.
struct Variable {
  bool local = false;
  std::size_t index = 0;
  Type type = Type::Variant;
};

struct Expression {
  enum Kind {
    Literal,      // value
    Read,         // variable
    Negation,     // "not" operands[0]
    Operation,    // operands[0], operation, operands[1]
    RoutineCall,  // routine, with the operands
    OutsideCall,  // getter, with the operands: a standard function or the host
  } kind;
  int line;
  std::vector<Expression> operands = {};
  Value value = {};
  Variable variable = {};
  Operator operation = {};
  std::size_t routine = 0;
  Getter getter = {};
};

struct Statement {
  enum Kind {
    Block,       // body, one after the other
    Call,        // values[0]
    Assignment,  // variable := values[0]
    HostStore,   // setter, with the last of the values; those before it are the arguments
    If,          // values[0], body[0], and body[1] for "else"
    For,         // variable, from values[0] to values[1] in steps of step; body[0]
    While,       // values[0], body[0]
    Repeat,      // body[0], until values[0]
    Case,        // values[0]; the body is a list of branches
    Branch,      // the values are ranges, first and last in turn, and "else" has none; body[0]
    Break,
    Continue,
    Exit,
  } kind = Block;
  int line = 0;
  std::vector<Expression> values = {};
  std::vector<Statement> body = {};
  Variable variable = {};
  int step = 1;
  Setter setter = {};
};

// The script itself, or one of its procedures and functions. A constant is a variable that the body sets first.
struct Routine {
  std::string name;
  std::size_t parameters = 0;
  bool function = false;
  std::vector<Type> variables;  // the parameters, the result of a function, the others
  Statement body;
};

struct Program {
  Routine main;
  std::vector<Routine> routines;
};

}  // namespace quorvel::script
