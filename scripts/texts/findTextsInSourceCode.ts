import ts from 'typescript';

interface TextOccurrence {
  text: string;
  line: number;
}

interface FoundTexts {
  /** Texts for users, which need a dictionary entry. */
  texts: TextOccurrence[];
  /** All string literals, because a key may be stored in a variable before it is translated. */
  literals: Set<string>;
  /**
   * Patterns for translation keys with variable parts, which the code builds from template strings.
   */
  patterns: RegExp[];
}

const CHINESE_CHARACTER = /\p{Script=Han}/u;
/** Calls whose arguments only developers read. */
const LOGGING_OR_ERROR_FUNCTION_PATTERN = /^(logger\.\w+|console\.\w+|reportError|super|\w*Error)$/;
const TRANSLATION_FUNCTION_PATTERN = /(^|\.)(t|translate)$/;

const isFunctionCall = (node: ts.Node): node is ts.CallExpression | ts.NewExpression =>
  ts.isCallExpression(node) || ts.isNewExpression(node);

/** Returns the possible values of an expression: two for `isNew ? 'Create' : 'Save'`. */
function* findPossibleValues(node: ts.Node | undefined): Generator<ts.Node> {
  if (!node) return;
  if (ts.isConditionalExpression(node)) {
    yield* findPossibleValues(node.whenTrue);
    yield* findPossibleValues(node.whenFalse);
  } else if (ts.isParenthesizedExpression(node)) yield* findPossibleValues(node.expression);
  else yield node;
}

const escapeRegExp = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

const toTemplatePattern = ({ head, templateSpans }: ts.TemplateExpression): RegExp => {
  const parts = [head.text, ...templateSpans.map(({ literal }) => literal.text)];
  return new RegExp(`^${parts.map(escapeRegExp).join('.+')}$`, 's');
};

/**
 * Returns the texts in a source file. With `translatedOnly`, returns only the texts that the code
 * passes to a translation function.
 */
export function findTextsInSourceCode(
  fileName: string,
  source: string,
  { translatedOnly = false }: { translatedOnly?: boolean } = {},
): FoundTexts {
  const file = ts.createSourceFile(fileName, source, ts.ScriptTarget.Latest, true);
  const found: FoundTexts = { texts: [], literals: new Set(), patterns: [] };
  const translated = new Set<ts.Node>();

  const add = (node: ts.Node, text: string) => {
    const { line } = file.getLineAndCharacterOfPosition(node.getStart(file));
    found.texts.push({ text, line: line + 1 });
  };

  const visit = (node: ts.Node, isForUsers: boolean): void => {
    if (isFunctionCall(node)) {
      const called = node.expression.getText(file).replaceAll('?.', '.');
      if (LOGGING_OR_ERROR_FUNCTION_PATTERN.test(called)) isForUsers = false;
      if (TRANSLATION_FUNCTION_PATTERN.test(called)) {
        for (const choice of findPossibleValues(node.arguments?.[0])) translated.add(choice);
      }
    }
    if (ts.isStringLiteralLike(node)) {
      found.literals.add(node.text);
      const isName = ts.isPropertyAssignment(node.parent) && node.parent.name === node;
      const mayShow = CHINESE_CHARACTER.test(node.text) && isForUsers && !isName && !translatedOnly;
      if (translated.has(node) || mayShow) add(node, node.text);
    } else if (ts.isTemplateExpression(node)) {
      if (translated.has(node)) found.patterns.push(toTemplatePattern(node));
      else if (
        CHINESE_CHARACTER.test(toTemplatePattern(node).source) &&
        isForUsers &&
        !translatedOnly
      ) {
        add(node, node.getText(file).slice(1, -1));
      }
    } else if (ts.isJsxText(node) && CHINESE_CHARACTER.test(node.text)) add(node, node.text.trim());
    ts.forEachChild(node, (child) => visit(child, isForUsers));
  };
  visit(file, true);
  return found;
}
