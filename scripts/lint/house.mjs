/** Calls that lead the user somewhere, open or close something. */
const LEADS =
  /^(router\.(push|replace|navigate|back|dismiss\w*)|goBackOrToTabs|startOver|open\w*|returnToChat|leave\w*|showNext|showCodeEntry|on(Saved|Close|Done|Posted|Reopen|Complete))$/;

const isFunction = (node) => /Function/.test(node.type);

function functionAround(node) {
  let at = node.parent;
  while (at && !isFunction(at)) at = at.parent;
  return at;
}

const isExit = (node) =>
  /^(Return|Throw|Continue|Break)Statement$/.test(node.type) ||
  (node.type === 'BlockStatement' && node.body.length > 0 && isExit(node.body.at(-1)));

/**
 * Finds the call of `isHere` without which a condition cannot be true. With the operator "||" it
 * finds the `!isHere()` that makes the condition true by itself.
 */
function findIsHere(test, operator) {
  if (test.type === 'LogicalExpression') {
    if (test.operator !== operator) return undefined;
    return findIsHere(test.right, operator) ?? findIsHere(test.left, operator);
  }
  const isNegated = test.type === 'UnaryExpression' && test.operator === '!';
  if (isNegated !== (operator === '||')) return undefined;
  const call = isNegated ? test.argument : test;
  const isCheck =
    call.type === 'CallExpression' && (call.callee.property ?? call.callee).name === 'isHere';
  return isCheck ? call : undefined;
}

/**
 * Finds the check that a step depends on: `if (isHere()) step()` around the step, or
 * `if (!isHere()) return` before it.
 */
function findCheck(step) {
  for (let node = step; !isFunction(node); node = node.parent) {
    const { parent } = node;
    if (!parent) return undefined;
    const before =
      parent.type === 'BlockStatement' ? parent.body.slice(0, parent.body.indexOf(node)) : [];
    const exits = before.filter(
      (other) => other.type === 'IfStatement' && isExit(other.consequent),
    );
    const checks = exits.map(({ test }) => findIsHere(test, '||'));
    if (parent.type === 'IfStatement' && parent.consequent === node) {
      checks.push(findIsHere(parent.test, '&&'));
    }
    const check = checks.findLast(Boolean);
    if (check) return check;
  }
  return undefined;
}

/**
 * After an `await` the user may be on another screen, have chosen anew, or have signed out. A step
 * that opens or closes something needs a check after the last `await`.
 */
const noLateSteps = {
  create({ report, sourceCode }) {
    /** The end of the last `await` of each function. */
    const waits = new Map();
    return {
      'AwaitExpression:exit': (node) => waits.set(functionAround(node), node.range[1]),
      CallExpression(node) {
        const name = sourceCode.getText(node.callee);
        const wait = waits.get(functionAround(node));
        if (!LEADS.test(name) || wait === undefined) return;
        const check = findCheck(node);
        if (check && check.range[0] > wait) return;
        report({
          node,
          message: `"${name}" after a wait: the user may be elsewhere. Take useScreenWork and if (isHere()) …`,
        });
      },
    };
  },
};

/**
 * After an `await` another user may have signed in, or the chat may have been cleared. A signal that is
 * taken only then belongs to the new session, and the old work would not be cancelled.
 */
const noLateSignals = {
  create({ report }) {
    const waits = new Set();
    return {
      'AwaitExpression:exit': (node) => waits.add(functionAround(node)),
      'CallExpression[callee.name=/^get(Session|Chat)Signal$/]'(node) {
        if (!waits.has(functionAround(node))) return;
        report({
          node,
          message: `Take this signal before the first "await": by now it may belong to the next session.`,
        });
      },
    };
  },
};

/** Whoever leaves a rule out says why: "eslint-disable-next-line rule -- reason". */
const reasons = {
  create({ report, sourceCode }) {
    return {
      Program() {
        for (const comment of sourceCode.getAllComments()) {
          if (/^\s*eslint-disable/.test(comment.value) && !/\s--\s+\S/.test(comment.value)) {
            report({
              loc: comment.loc,
              message: 'Say why this rule does not hold here: -- reason',
            });
          }
        }
      },
    };
  },
};

/** The project's own lint rules. */
export const house = {
  rules: { 'no-late-steps': noLateSteps, 'no-late-signals': noLateSignals, reasons },
};
