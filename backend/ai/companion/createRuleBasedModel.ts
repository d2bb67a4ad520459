import { composePostsAndCommentsJson } from '../../community/composePostsAndCommentsJson';
import type { AiJobResult, AiTextJob, ChatModel } from '../chatJob';
import { composeShortRoleSummary } from './composeShortRoleSummary';
import { composeCommentOnNewBubbleStyle, composeReply } from './composeReply';
import { countAnsweredMessages } from './countAnsweredMessages';
import {
  answerJsonRepairPrompt,
  composeMoneyTransferDecision,
  composeUnblockDecision,
} from './decisions';
import { composeGroupReply } from './group/composeGroupReply';
import { isGroupReplyRequest } from './group/parseGroupPrompt';
import { toSimplified } from './phrases';
import { parsePrompt } from './parsePrompt';
import {
  findReplyFailureToSimulate,
  findRequestedActions,
  removeEarlierTesterCommands,
} from './roleActionsByTesterCommand';
import { RoleMessageHistory } from './RoleMessageHistory';
import { composeStoryReply } from './composeStoryReply';
import { joinSentences } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';
import { composeCallOpening, composeCallReply } from './callReplies';
import { chooseStickerForFeeling } from './stickers';
import { summarizeTranscript } from './summarizeTranscript';
import { composeMemoryAndPostActions, likeOrCommentOnMoments } from './composeMemoryAndPostActions';
import { composeProactiveMessage } from './composeProactiveMessage';

/**
 * Types of jobs whose results are not chat messages, such as summaries. These results are not added
 * to the chat's history.
 */
const JOB_TYPES_WITHOUT_MESSAGES = new Set([
  'json_fix_free',
  'summary',
  'character_card_free',
  'community',
]);

/**
 * Limits for the user's messages that this model remembers in each chat. Without limits, replies
 * would become slow, because each reply searches all of these messages.
 */
const MAX_USER_MESSAGES = 60;
const MAX_MESSAGE_LENGTH = 500;

/**
 * The earlier messages of a chat. The built-in companion remembers them, because prompts contain
 * only the last few messages.
 */
interface ChatHistory {
  /** The user's messages that the role's last reply has answered. */
  readonly answered: string[];
  /** The user's last messages, oldest first. */
  readonly userMessages: string[];
}

const EMPTY_HISTORY: ChatHistory = { answered: [], userMessages: [] };

/** Creates a rule-based model, which writes each result in the format that the prompt asks for. */
export function createRuleBasedModel(): ChatModel {
  const roleMessageHistory = new RoleMessageHistory();
  const histories = new Map<string, ChatHistory>();

  const answerChat = (job: AiTextJob, cid: string): AiJobResult => {
    const { type = '' } = job;
    const history = histories.get(cid) ?? EMPTY_HISTORY;
    const prompt = parsePrompt(job, roleMessageHistory.read(cid), history.userMessages);
    const result = composeJobResult(
      type,
      skipAnsweredMessages(prompt, history.answered),
      roleMessageHistory,
    );
    if (result.status !== 'completed') return result;
    if (cid && !JOB_TYPES_WITHOUT_MESSAGES.has(type)) {
      roleMessageHistory.add(cid, extractTexts(result.completion));
      histories.set(cid, {
        answered: prompt.messages,
        userMessages: mergeUserMessages(history.userMessages, prompt.messages),
      });
    }
    const { completion } = result;
    return prompt.isSimplified
      ? { ...result, completion: convertToSimplifiedChinese(completion) }
      : result;
  };

  const answerRound = (job: AiTextJob, cid: string): AiJobResult => {
    const history = histories.get(cid) ?? EMPTY_HISTORY;
    const { result, spokenText, answeredTexts } = composeGroupReply(
      job,
      roleMessageHistory.read(cid),
      history.answered,
    );
    roleMessageHistory.add(cid, spokenText);
    if (cid) histories.set(cid, { ...history, answered: answeredTexts });
    return result;
  };

  return {
    answer: async (job) => {
      const { cid = '' } = job;
      return isGroupReplyRequest(job) ? answerRound(job, cid) : answerChat(job, cid);
    },
    deleteHistory: (cid) => {
      roleMessageHistory.delete(cid);
      histories.delete(cid);
    },
  };
}

/**
 * Converts a reply to Simplified Chinese. Keeps the names of stickers, because the app finds
 * stickers by name.
 */
const convertToSimplifiedChinese = (completion: string): string =>
  completion.replace(/"name":"[^"]*"|[一-鿿]+/g, (part) =>
    part.startsWith('"name"') ? part : toSimplified(part),
  );

const mergeUserMessages = (earlier: string[], messages: string[]): string[] => {
  const short = messages.filter(({ length }) => length <= MAX_MESSAGE_LENGTH);
  return [...new Set([...earlier, ...short])].slice(-MAX_USER_MESSAGES);
};

function skipAnsweredMessages(prompt: ParsedPrompt, answeredTexts: string[]): ParsedPrompt {
  const count = countAnsweredMessages(prompt.messages, answeredTexts, prompt.patterns);
  if (count === 0) return prompt;
  const messages = prompt.messages.slice(count);
  return { ...prompt, messages, text: messages.join('\n') };
}

function composeJobResult(
  type: string,
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): AiJobResult {
  // The companion cannot translate, because it only has fixed lines in each language.
  if (type === 'translate') return { status: 'failed' };
  const completion = composeResultIfJobIsNotChatReply(type, prompt, roleMessageHistory);
  if (completion !== undefined) return { status: 'completed', completion };
  const requestedFailure = findReplyFailureToSimulate(prompt.messages);
  return (
    requestedFailure ?? {
      status: 'completed',
      completion: composeChatReply(prompt, roleMessageHistory),
    }
  );
}

/**
 * Returns the texts in a JSON reply, such as messages and the names of stickers, one per line.
 * Returns plain text unchanged.
 */
function extractTexts(completion: string): string {
  const texts = completion.matchAll(
    /"(?:(?:post_|status_)?content|note|suffix|name)":("(?:[^"\\]|\\.)*")/g,
  );
  return [...texts].map(([, text = '""']) => JSON.parse(text) as string).join('\n') || completion;
}

/**
 * Completes a job such as a summary or a decision. Returns undefined if the job is an ordinary
 * reply.
 */
function composeResultIfJobIsNotChatReply(
  type: string,
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): string | undefined {
  const { system } = prompt;
  if (type === 'json_fix_free') return answerJsonRepairPrompt(prompt);
  if (type === 'summary') return summarizeTranscript(prompt);
  if (type === 'community') return composePostsAndCommentsJson(prompt.text);
  if (type === 'call_opening') return composeCallOpening(prompt);
  if (type === 'character_card_free') return composeShortRoleSummary(prompt.text);
  if (system.includes('unblock_and_reply')) return composeUnblockDecision(prompt);
  if (system.includes('"reject"') && system.includes('"accept"'))
    return composeMoneyTransferDecision(prompt);
  if (type === 'background')
    return JSON.stringify(createTextMessages(composeProactiveMessage(prompt, roleMessageHistory)));
  return undefined;
}

/** Joins the last messages of a reply if it has more messages than the user's settings allow. */
function mergeExcessChatMessages(chatMessages: string[], { system }: ParsedPrompt): string[] {
  const [, min, max] = /数组包含 (\d+) 到 (\d+) /.exec(system) ?? [];
  if (!min || !max) return chatMessages;
  // If the user has set 8 messages per reply, the prompt contains the range 7 to 9. So use the
  // middle of the range.
  const limit = Math.max(1, Math.floor((Number(min) + Number(max)) / 2));
  if (chatMessages.length <= limit) return chatMessages;
  const rest = chatMessages.slice(limit - 1);
  return [...chatMessages.slice(0, limit - 1), rest.reduce(joinSentences)];
}

/**
 * Composes one role's reply in the format that the prompt asks for: the next part of a story, the
 * spoken text in a call, JSON with the role's actions in a chat, or else plain text.
 */
function composeChatReply(original: ParsedPrompt, roleMessageHistory: RoleMessageHistory): string {
  const prompt = removeEarlierTesterCommands(original);
  const { system } = prompt;
  if (system.includes('角色姓名：')) return composeStoryReply(prompt);
  if (prompt.isCall) return composeCallReply(prompt);
  const isChat = system.includes('# 任务：扮演');
  if (!isChat) return composeReply(prompt).join(' ');

  const requested = findRequestedActions(prompt);
  const actions = requested
    ? [...createTextMessages(composeCommentOnNewBubbleStyle(prompt)), ...requested]
    : [
        ...createTextMessages(mergeExcessChatMessages(composeReply(prompt), prompt)),
        ...chooseStickerForFeeling(prompt),
      ];
  const wantsObject = system.includes('生成回复数据');
  if (!wantsObject) return JSON.stringify(actions);
  return JSON.stringify({
    messages: actions,
    thoughts: composeMemoryAndPostActions(prompt, roleMessageHistory),
    reflection: likeOrCommentOnMoments(prompt, roleMessageHistory),
  });
}

const createTextMessages = (texts: string[]) => texts.map((content) => ({ type: 'text', content }));
