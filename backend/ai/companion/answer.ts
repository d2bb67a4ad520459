import { composeCommunity } from '../../community/composeCommunity';
import type { ChatModel, JobResult } from '../chatJob';
import { composeCard } from './card';
import { composeReply, remarkOnBubbles } from './compose';
import { decideTransfer, decideUnblocking, repairReply } from './decisions';
import { answerGroup } from './group/answerGroup';
import { isGroupJob } from './group/readGroupPrompt';
import { limitBubbles } from './limitBubbles';
import { isHeavyTalk } from './mood';
import { readPrompt } from './readPrompt';
import type { Situation } from './Situation';
import { findBadAnswer, findRequestedActions, forgetRequests } from './requests';
import { Said } from './Said';
import { composeScene } from './scene';
import { pickUp, speak } from './speak';
import { addSticker } from './stickers';
import { summarise } from './summarise';
import { composeReflection, composeThoughts } from './turn';
import { writeFirst } from './writeFirst';

/** These are no part of a talk, though they belong to one. */
const helperJobs = new Set(['json_fix_free', 'summary', 'character_card_free', 'community']);

/** Limits for the messages kept per chat. Every reply searches them, so long ones are skipped. */
const MAX_USER_MESSAGES = 60;
const MAX_MESSAGE_LENGTH = 500;

/** Answers jobs by simple rules, in the form that each prompt asks for. */
export function createCompanion(): ChatModel {
  // The app may ask again before it has shown the last reply, and so cannot tell of it.
  const all = new Said();
  const heard = new Map<string, string[]>();
  // By chat id, since prompts contain only the last few messages of a chat.
  const userMessages = new Map<string, string[]>();
  return {
    answer: async (job) => {
      const { cid = '', type = '' } = job;
      const before = all.read(cid);
      if (isGroupJob(job)) {
        const { result, spoken } = answerGroup(job, before);
        all.add(cid, spoken);
        return result;
      }
      const earlier = userMessages.get(cid) ?? [];
      const situation = readPrompt(job, before, earlier);
      const result = answer(type, leaveOutHeard(situation, heard.get(cid)), all);
      if (result.status === 'completed' && !helperJobs.has(type)) {
        all.add(cid, readSpoken(result.completion));
        heard.set(cid, situation.messages);
        if (cid) userMessages.set(cid, addMessages(earlier, situation.messages));
      }
      return result;
    },
  };
}

const addMessages = (earlier: string[], messages: string[]): string[] => {
  const short = messages.filter(({ length }) => length <= MAX_MESSAGE_LENGTH);
  return [...new Set([...earlier, ...short])].slice(-MAX_USER_MESSAGES);
};

/**
 * Of messages that come quickly, each brings a request with all of them: what has had its answer
 * gets no other, unless it hurts.
 */
function leaveOutHeard(situation: Situation, heard: string[] = []): Situation {
  const { messages, hearing } = situation;
  const news = messages.slice(heard.length);
  const hasHeard = news.length > 0 && heard.every((words, at) => words === messages[at]);
  const hurts = heard.some((words) => isHeavyTalk([words], hearing));
  if (!hasHeard || hurts) return situation;
  return { ...situation, messages: news, words: news.join('\n') };
}

function answer(type: string, situation: Situation, all: Said): JobResult {
  // The companion speaks languages, but it cannot tell what a text in one of them says.
  if (type === 'translate') return { status: 'failed' };
  const completion = answerSpecialJob(type, situation, all);
  if (completion !== undefined) return { status: 'completed', completion };
  return (
    findBadAnswer(situation.messages) ?? { status: 'completed', completion: reply(situation, all) }
  );
}

/** All that can be read of a reply, without the structure around it. */
function readSpoken(completion: string): string {
  const texts = completion.matchAll(
    /"(?:(?:post_|status_)?content|note|suffix|name)":("(?:[^"\\]|\\.)*")/g,
  );
  return [...texts].map(([, text = '""']) => JSON.parse(text) as string).join('\n') || completion;
}

function answerSpecialJob(type: string, situation: Situation, all: Said): string | undefined {
  const { system } = situation;
  if (type === 'json_fix_free') return repairReply(situation);
  if (type === 'summary') return summarise(situation);
  if (type === 'community') return composeCommunity(situation.words);
  if (type === 'call_opening') return pickUp(situation);
  if (type === 'character_card_free') return composeCard(situation.words);
  if (system.includes('unblock_and_reply')) return decideUnblocking(situation);
  if (system.includes('"reject"') && system.includes('"accept"')) return decideTransfer(situation);
  if (type === 'background') return JSON.stringify(toActions(writeFirst(situation, all)));
  return undefined;
}

function reply(asked: Situation, all: Said): string {
  const situation = forgetRequests(asked);
  const { system } = situation;
  if (system.includes('角色姓名：')) return composeScene(situation);
  if (situation.isSpoken) return speak(situation);
  const isChat = system.includes('# 任务：扮演');
  if (!isChat) return composeReply(situation).join(' ');

  const requested = findRequestedActions(situation);
  const actions = requested
    ? [...toActions(remarkOnBubbles(situation)), ...requested]
    : [...toActions(limitBubbles(composeReply(situation), situation)), ...addSticker(situation)];
  const wantsObject = system.includes('生成回复数据');
  if (!wantsObject) return JSON.stringify(actions);
  return JSON.stringify({
    messages: actions,
    thoughts: composeThoughts(situation, all),
    reflection: composeReflection(situation, all),
  });
}

const toActions = (texts: string[]) => texts.map((content) => ({ type: 'text', content }));
