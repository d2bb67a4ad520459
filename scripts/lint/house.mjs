/** Functions that open or close a screen or modal. */
export const NAVIGATION_FUNCTIONS = [
  'goBackOrToTabs',
  'returnToChat',
  'showNext',
  'onClose',
  'onSaved',
  'onReopen',
];
const NAVIGATION_CALL = new RegExp(
  `^(router\\.(push|replace|navigate|back|dismiss\\w*)|(open|leave|navigate)\\w*|${NAVIGATION_FUNCTIONS.join('|')})$`,
);

/**
 * The function that a task calls after an `await`, to check whether the user has left the screen,
 * started the task again or signed out.
 */
export const TASK_CHECK = 'isStillCurrent';

const isFunction = (node) => /Function/.test(node.type);

function findEnclosingFunction(node) {
  let ancestor = node.parent;
  while (ancestor && !isFunction(ancestor)) ancestor = ancestor.parent;
  return ancestor;
}

const isExit = (node) =>
  /^(Return|Throw|Continue|Break)Statement$/.test(node.type) ||
  (node.type === 'BlockStatement' && node.body.length > 0 && isExit(node.body.at(-1)));

/**
 * Finds the call of `isStillCurrent` in a condition. If `operator` is "&&", the condition must be
 * false for a stale task, as in `hasItems && isStillCurrent()`. If `operator` is "||", the
 * condition must be true for a stale task, as in `isEmpty || !isStillCurrent()`.
 */
function findTaskCheck(condition, operator) {
  if (condition.type === 'LogicalExpression') {
    if (condition.operator !== operator) return undefined;
    return findTaskCheck(condition.right, operator) ?? findTaskCheck(condition.left, operator);
  }
  const isNegated = condition.type === 'UnaryExpression' && condition.operator === '!';
  if (isNegated !== (operator === '||')) return undefined;
  const call = isNegated ? condition.argument : condition;
  if (call.type !== 'CallExpression') return undefined;
  return (call.callee.property ?? call.callee).name === TASK_CHECK ? call : undefined;
}

/**
 * Finds the check that protects a call: `if (isStillCurrent()) call()` around the call, or
 * `if (!isStillCurrent()) return` before it.
 */
function findProtectingCheck(call) {
  for (let node = call; !isFunction(node); node = node.parent) {
    const { parent } = node;
    if (!parent) return undefined;
    const statementsBefore =
      parent.type === 'BlockStatement' ? parent.body.slice(0, parent.body.indexOf(node)) : [];
    const earlyExits = statementsBefore.filter(
      (statement) => statement.type === 'IfStatement' && isExit(statement.consequent),
    );
    const checks = earlyExits.map(({ test }) => findTaskCheck(test, '||'));
    if (parent.type === 'IfStatement' && parent.consequent === node) {
      checks.push(findTaskCheck(parent.test, '&&'));
    }
    const check = checks.findLast(Boolean);
    if (check) return check;
  }
  return undefined;
}

/**
 * Reports calls that open or close a screen after an `await`, unless the code first checks
 * `isStillCurrent()`. During the `await`, the user may have left the screen, started the task
 * again, or signed out.
 */
const noLateSteps = {
  create({ report, sourceCode }) {
    /** End position of the last `await` in each function. */
    const awaitEnds = new Map();
    return {
      'AwaitExpression:exit': (node) => awaitEnds.set(findEnclosingFunction(node), node.range[1]),
      CallExpression(node) {
        const name = sourceCode.getText(node.callee);
        const awaitEnd = awaitEnds.get(findEnclosingFunction(node));
        if (!NAVIGATION_CALL.test(name) || awaitEnd === undefined) return;
        const check = findProtectingCheck(node);
        if (check && check.range[0] > awaitEnd) return;
        report({
          node,
          message: `After an "await", the user may have left the screen. Call "${name}" only if "${TASK_CHECK}()" from "useScreenTaskStarter" returns true.`,
        });
      },
    };
  },
};

/**
 * Reports signals that are requested after an `await`. During the `await`, another user may have
 * signed in, or the chat may have been cleared. The signal would then belong to the new session,
 * and the old work would not be cancelled.
 */
const noLateSignals = {
  create({ report }) {
    const functionsWithAwait = new Set();
    return {
      'AwaitExpression:exit': (node) => functionsWithAwait.add(findEnclosingFunction(node)),
      'CallExpression[callee.name=/^get(Session|Chat)Signal$/]'(node) {
        if (!functionsWithAwait.has(findEnclosingFunction(node))) return;
        report({
          node,
          message:
            'Take this signal before the first "await". After it, the signal may belong to the next session.',
        });
      },
    };
  },
};

/** Requires a reason for disabled rules: "eslint-disable-next-line rule -- reason". */
const reasons = {
  create({ report, sourceCode }) {
    return {
      Program() {
        for (const comment of sourceCode.getAllComments()) {
          if (/^\s*eslint-disable/.test(comment.value) && !/\s--\s+\S/.test(comment.value)) {
            report({
              loc: comment.loc,
              message: 'Add the reason for disabling this rule: "-- reason".',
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
