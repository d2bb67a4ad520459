import { quote, rephraseFromRolePointOfView } from './rephraseFromRolePointOfView';
import { findFactsAboutRole, findQuestionTheme, findSimilarSentences } from './facts';
import type { QuestionTheme } from './phrases';
import { pickUnusedLine, wereAllLinesSaidRecently } from './pickUnusedLine';
import { answerNameQuestion } from './exactAnswers';
import type { PreparedAnswer } from './pickPreparedReplyMessages';
import { addFullStop } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';
import { isAppGeneratedNote, isLastingFact, isStatement } from './topics';

/**
 * The role answers questions about these themes again if the user repeats them. Other repeated
 * questions may get an evasive answer.
 */
const THEMES_ANSWERED_EVEN_IF_REPEATED = new Set<QuestionTheme | undefined>([
  'work',
  'home',
  'origin',
]);

const createAnswerToNameQuestion = (name: string): PreparedAnswer => ({
  lines: ['{words}'],
  values: { words: addFullStop(name) },
});

/** Answers a question about the role with facts from its persona, or evades the question. */
export function answerAboutRole({
  phrases,
  patterns,
  text,
  facts,
  spokenBefore,
}: ParsedPrompt): PreparedAnswer {
  const matching = findFactsAboutRole(facts, text, patterns, phrases);
  const isOpenQuestion = patterns.themes.self.test(text);
  // If the user asks about the role in general, answer with the first fact that the role has not
  // mentioned yet. Personas begin with the most important facts.
  const firstUnsaid = isOpenQuestion && matching.find((fact) => !spokenBefore.includes(fact));
  const fact = firstUnsaid || pickUnusedLine(matching, spokenBefore);
  const name = answerNameQuestion(fact, text);
  if (name) return createAnswerToNameQuestion(name);

  const wasJustSaid = wereAllLinesSaidRecently([fact], spokenBefore);
  // The role may repeat a fact, unless an open question asks for more than that fact. After "I grew
  // up on an island", the question "Which island?" gets an evasive answer.
  const canRepeat =
    !patterns.isOpenQuestion.test(text) ||
    THEMES_ANSWERED_EVEN_IF_REPEATED.has(findQuestionTheme(text, patterns)) ||
    (patterns.addressesRole.test(text) && findSimilarSentences([fact], text, patterns).length > 0);
  if (fact && (!wasJustSaid || canRepeat)) {
    return {
      lines: wasJustSaid ? phrases.repeatingFact : phrases.answeringWithFact,
      values: { fact },
    };
  }
  if (patterns.isOpenQuestion.test(text)) return { lines: phrases.evading };
  if (patterns.asksWhetherRoleLikes.test(text)) return { lines: phrases.forTasteQuestion };
  const isAboutWeather = patterns.topics.weather.test(text);
  return { lines: isAboutWeather ? phrases.answers.weather : phrases.forYesNoQuestion };
}

/** Matches questions about something that was mentioned before: "What are their names?" */
const EARLIER_MENTION_PATTERN =
  /\b(it|its|he|his|him|she|her|they|their|them|dia|mereka)\b|nya\b|[他她牠它]|걔|그 ?애|その子/i;

/**
 * Matches texts of one or two words in Latin letters. Questions that are this short, such as "What
 * kind?", usually refer to the role's last reply.
 */
const ONE_OR_TWO_WORD_QUESTION_PATTERN = /^[a-z']+( [a-z']+)?\?*$/i;

/** Matches yes-or-no questions about the world: "Is Spanish hard?" */
const GENERAL_KNOWLEDGE_QUESTION_PATTERN =
  /^(is|are|was|were|will|does|can|apakah)\b(?!.*\byour?\b)/i;

/** Answers questions that are not about the role, but about the user or the world. */
export const answerQuestion = (prompt: ParsedPrompt): PreparedAnswer =>
  prompt.patterns.mentionsUser.test(prompt.text)
    ? answerAboutUser(prompt)
    : answerGeneralQuestion(prompt);

function answerGeneralQuestion(prompt: ParsedPrompt): PreparedAnswer {
  const { phrases, patterns, text, facts, spokenBefore } = prompt;
  const mentioned = facts.filter((fact) => wereAllLinesSaidRecently([fact], spokenBefore));
  const hasOnlyOneOrTwoWords = ONE_OR_TWO_WORD_QUESTION_PATTERN.test(text);
  const refersBack = hasOnlyOneOrTwoWords || EARLIER_MENTION_PATTERN.test(text);
  // To answer "What's its name?", look for a name in the facts about the role: first in the
  // recently mentioned facts, and then, if the question is very short or contains a pronoun, in all
  // facts.
  const name = [...mentioned, ...(refersBack ? facts : [])]
    .map((fact) => answerNameQuestion(fact, text))
    .find(Boolean);
  if (name) return createAnswerToNameQuestion(name);
  if (patterns.topics.weather.test(text)) return { lines: phrases.answers.weather };

  const isAboutFacts =
    findQuestionTheme(text, patterns) !== undefined ||
    findSimilarSentences(facts, text, patterns).length > 0;
  if (isAboutFacts && !GENERAL_KNOWLEDGE_QUESTION_PATTERN.test(text))
    return answerAboutRole(prompt);
  if (!patterns.isOpenQuestion.test(text)) return { lines: phrases.forYesNoQuestion };
  // A question such as "What kind?" probably refers to what the role has just said about itself, so
  // do not invent an answer.
  const isAboutRole = hasOnlyOneOrTwoWords || (refersBack && mentioned.length > 0);
  return { lines: isAboutRole ? phrases.evading : phrases.forUnknownAnswer };
}

function answerAboutUser(prompt: ParsedPrompt): PreparedAnswer {
  const { phrases, patterns, text, statements, olderStatements, isPainful } = prompt;
  const known = findSimilarSentences([...statements, ...olderStatements], text, patterns);
  if (known.length > 0) return createAnswerQuotingEarlierMessage(prompt, known);
  if (isPainful) return { lines: phrases.comforting };
  return {
    lines: patterns.isOpenQuestion.test(text) ? phrases.forgetting : phrases.forYesNoQuestion,
  };
}

/** Matches questions about the previous message, such as "What did I just say?". */
const LAST_MESSAGE_QUESTION_PATTERN = /\bjust\b|剛|さっき|방금|\b(barusan|tadi)\b/i;

/** Answers questions such as "Do you remember my cat?" from the user's earlier messages. */
export function answerFromEarlierMessages(prompt: ParsedPrompt): PreparedAnswer {
  const { phrases, patterns, text, userName, previousMessage } = prompt;
  if (patterns.asksName.test(text)) {
    return { lines: userName ? phrases.tellingUserName : phrases.forgetting };
  }
  const told = [...prompt.statements, ...prompt.olderStatements];
  const asksForWork = patterns.themes.work.test(text);
  const aboutWork = told.filter((sentence) => asksForWork && patterns.tellsJob.test(sentence));
  const related = aboutWork.length > 0 ? aboutWork : findSimilarSentences(told, text, patterns, 1);
  if (related.length > 0) return createAnswerQuotingEarlierMessage(prompt, related);

  // An open question, such as "What did I tell you?", contains only frequent words, which
  // `findSimilarSentences` ignores.
  const isOpenQuestion = findSimilarSentences([text], text, patterns, 1).length === 0;
  if (!isOpenQuestion) return { lines: phrases.forgetting };
  if (
    LAST_MESSAGE_QUESTION_PATTERN.test(text) &&
    previousMessage &&
    !isAppGeneratedNote(previousMessage)
  ) {
    const isTold = isStatement(previousMessage, patterns);
    const memory = isTold
      ? rephraseFromRolePointOfView(previousMessage, phrases)
      : quote(previousMessage, phrases);
    return { lines: phrases.remembering, values: { memory } };
  }
  const newest = told.find((sentence) => isLastingFact(sentence, patterns)) ?? told[0];
  return newest
    ? createAnswerQuotingEarlierMessage(prompt, [newest])
    : { lines: phrases.forgetting };
}

const createAnswerQuotingEarlierMessage = (
  { phrases, spokenBefore }: ParsedPrompt,
  memories: readonly string[],
): PreparedAnswer => ({
  lines: phrases.remembering,
  values: { memory: rephraseFromRolePointOfView(pickUnusedLine(memories, spokenBefore), phrases) },
});
