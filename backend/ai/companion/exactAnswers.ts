import { phrasebooks } from './phrases';
import type { ParsedPrompt } from './ParsedPrompt';

const arithmeticOperations: [RegExp, (a: number, b: number) => number][] = [
  [/^(\+|plus|加|足す|더하기|tambah)$/i, (a, b) => a + b],
  [/^(-|minus|減|引く|빼기|kurang)$/i, (a, b) => a - b],
  [/^([*x×]|times|乘|かける|곱하기|kali)$/i, (a, b) => a * b],
  [/^([/÷]|除以|割る|나누기|bagi)$/i, (a, b) => a / b],
];

/** Matches "what's 2+2?" and 「1加1等於多少？」, but not "I work 9-5". */
const CALCULATION_PATTERN =
  /^(?:(?:and|so|ok|hey),? )*(?:(?:what'?s|what is|how much is|berapa) )?(\d{1,9}) ?([^\d\s]{1,5}) ?(\d{1,9})[^\da-z]{0,8}(?:berapa)?\s*[?？=]*$/i;

function answerCalculation(text: string): string | undefined {
  const [, a, sign = '', b] = CALCULATION_PATTERN.exec(text) ?? [];
  const [, operate] = arithmeticOperations.find(([name]) => name.test(sign)) ?? [];
  if (!operate) return undefined;
  const result = operate(Number(a), Number(b));
  // A division by zero has no result.
  return Number.isFinite(result) ? String(Math.round(result * 100) / 100) : undefined;
}

const DATE_OR_WEEKDAY_QUESTION_PATTERN =
  /\b(day|date)\b|星期|禮拜|週幾|幾號|幾月|曜日|何日|요일|며칠|\bhari apa|tanggal/i;

function answerDateOrWeekdayQuestion({
  phrases,
  patterns,
  text,
  date,
}: ParsedPrompt): string | undefined {
  if (!date || !patterns.topics.clock.test(text) || !DATE_OR_WEEKDAY_QUESTION_PATTERN.test(text))
    return undefined;
  const locale = Object.entries(phrasebooks).find(([, one]) => one === phrases)?.[0];
  const day = new Date(`${date}T12:00`);
  return day.toLocaleDateString(locale, { weekday: 'long', month: 'long', day: 'numeric' });
}

export const answerCalculationOrDate = (prompt: ParsedPrompt): string | undefined =>
  answerCalculation(prompt.text) ?? answerDateOrWeekdayQuestion(prompt);

const NAME_QUESTION_PATTERN = /\bnames?\b|\bcalled\b|叫什麼|名字|名前|이름|\bnama(nya|mu)?\b/i;

/** Matches names, as in "a cat called Pascal", 「叫「老墨」的貓」 or 「「すみ」という猫」. */
const NAME_IN_FACT_PATTERN =
  /\b(?:called|named|bernama|cat|dog) ([A-Z][\w']*)|叫(?:做)?「?([^」，。的]{1,8})|「([^」]+)」という|'([^']+)'(?:이)?라는|(?:고양이|강아지) ([가-힣]{1,5}?)(?:를|을|랑|와|과) /;

/** For "I have a cat called Pascal" and the question "What's its name?", returns "Pascal". */
export const answerNameQuestion = (sentenceAboutRole: string, text: string): string | undefined =>
  NAME_QUESTION_PATTERN.test(text)
    ? NAME_IN_FACT_PATTERN.exec(sentenceAboutRole)?.slice(1).find(Boolean)
    : undefined;
