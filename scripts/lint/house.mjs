/** Calls that lead the user somewhere, open or close something. */
const LEADS =
  /^(router\.(push|replace|navigate|back|dismiss\w*)|goBackOrToTabs|startOver|open\w*|returnToChat|leave\w*|showNext|showCodeEntry|on(Saved|Close|Done|Posted|Reopen|Complete))$/;

const isFunction = (node) => /Function/.test(node.type);

function functionAround(node) {
  let at = node.parent;
  while (at && !isFunction(at)) at = at.parent;
  return at;
}

/** After a wait the user may be on another screen, have chosen anew, or be somebody else. */
const noLateSteps = {
  create({ report, sourceCode }) {
    const waited = new Set();
    return {
      'AwaitExpression:exit': (node) => waited.add(functionAround(node)),
      CallExpression(node) {
        const name = sourceCode.getText(node.callee);
        if (!LEADS.test(name) || !waited.has(functionAround(node))) return;
        report({
          node,
          message: `"${name}" after a wait: the user may be elsewhere. Take useScreenWork and ifHere(() => …).`,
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
export const house = { rules: { 'no-late-steps': noLateSteps, reasons } };
