import { composeCommunity } from '../../community/composeCommunity';
import type { ChatModel, JobResult } from '../chatJob';
import { composeCard } from './card';
import { composeOpener, composeReply, remarkOnBubbles } from './compose';
import { decideTransfer, decideUnblocking, repairReply, summarise } from './decisions';
import { limitBubbles } from './limitBubbles';
import { answerGroup } from './group/answerGroup';
import { isGroupJob } from './group/readGroupPrompt';
import { readPrompt } from './readPrompt';
import type { Situation } from './readPrompt';
import { findBadAnswer, findRequestedActions, forgetRequests } from './requests';
import { composeScene } from './scene';
import { isOnThePhone, pickUp, speak } from './speak';
import { composeReflection, composeThoughts } from './turn';

/** So many characters of a talk are kept, so that roles do not repeat themselves. */
const rememberedTalk = 8000;

/** Answers jobs by simple rules, in the form that each prompt asks for. */
export function createCompanion(): ChatModel {
  // The app may ask again before it has shown the last reply, and so cannot tell of it.
  const chats = new Map<string, string>();
  const groupTalks = new Map<string, string>();
  return {
    answer: async (job) => {
      const { cid = '', type } = job;
      if (isGroupJob(job)) {
        const before = groupTalks.get(cid) ?? '';
        const { result, spoken } = answerGroup(job, before);
        if (cid) groupTalks.set(cid, `${before}\n${spoken}`.slice(-rememberedTalk));
        return result;
      }
      const before = chats.get(cid) ?? '';
      const result = answer(type, readPrompt(job, before));
      if (cid && !type && result.status === 'completed') {
        chats.set(cid, `${before}\n${readSpoken(result.completion)}`.slice(-rememberedTalk));
      }
      return result;
    },
  };
}

function answer(type: string | undefined, situation: Situation): JobResult {
  // The companion speaks languages, but it cannot tell what a text in one of them says.
  if (type === 'translate') return { status: 'failed', error: 'Nobody here can translate' };
  const completion = answerSpecialJob(type, situation);
  if (completion !== undefined) return { status: 'completed', completion };
  return findBadAnswer(situation.messages) ?? { status: 'completed', completion: reply(situation) };
}

/** The texts of a reply and of the moments in it, without the structure around them. */
function readSpoken(completion: string): string {
  const texts = [...completion.matchAll(/"(?:post_)?content":("(?:[^"\\]|\\.)*")/g)];
  return texts.map(([, text = '""']) => JSON.parse(text) as string).join('\n') || completion;
}

function answerSpecialJob(type: string | undefined, situation: Situation): string | undefined {
  const { system } = situation;
  if (type === 'json_fix_free') return repairReply(situation);
  if (type === 'summary') return summarise(situation);
  if (type === 'community') return composeCommunity(situation.words);
  if (type === 'call_opening') return pickUp(situation);
  if (type === 'character_card_free') return composeCard(situation.words);
  if (system.includes('unblock_and_reply')) return decideUnblocking(situation);
  if (system.includes('"reject"') && system.includes('"accept"')) return decideTransfer(situation);
  if (type === 'background') return JSON.stringify(toActions(composeOpener(situation)));
  return undefined;
}

function reply(asked: Situation): string {
  const situation = forgetRequests(asked);
  const { system } = situation;
  if (system.includes('角色姓名：')) return composeScene(situation);
  if (isOnThePhone(situation)) return speak(situation);
  const isChat = system.includes('# 任务：扮演');
  if (!isChat) return composeReply(situation).join(' ');

  const requested = findRequestedActions(situation);
  const actions = requested
    ? [...toActions(remarkOnBubbles(situation)), ...requested]
    : toActions(limitBubbles(composeReply(situation), situation));
  const wantsObject = system.includes('生成回复数据');
  if (!wantsObject) return JSON.stringify(actions);
  return JSON.stringify({
    messages: actions,
    thoughts: composeThoughts(situation),
    reflection: composeReflection(situation),
  });
}

const toActions = (texts: string[]) => texts.map((content) => ({ type: 'text', content }));
