import { pick } from './pick';
import { readField } from './readPrompt';
import type { Situation } from './readPrompt';
import { ASKS_FOR_POST } from './requests';

type Action = { type: string } & Record<string, unknown>;

/** What the role could post next, and how good that would be. What it has posted before bores. */
function composePost({ system, phrases, words, facts, said }: Situation): Action {
  const told = `${said}\n${readField(system, ['你的动态'])}`;
  const post = pick(facts.length > 0 ? facts : phrases.comment, told);
  const worth = told.includes(post) ? 1 : 6;
  // Asked for, it is good enough to be posted at once.
  const isAskedFor = ASKS_FOR_POST.test(words);
  return { type: 'wx_post_draft', post_content: post, share_worthy: isAskedFor ? 8 : worth };
}

/** What the role thinks while it answers: what the prompt demands, and what it learns. */
export function composeThoughts(situation: Situation): Action[] {
  const { system, phrases, words } = situation;
  const rules = system.split('### [messages]')[0] ?? '';
  const isDemanded = (type: string) =>
    rules.split('\n').some((line) => line.includes('thoughts') && line.includes(type));
  const memory = phrases.memory.replace('{words}', () => words.trim().slice(0, 200));
  const isWorthIt = phrases.worthRemembering.test(words);
  return [
    isDemanded('change_tap_suffix') && { type: 'change_tap_suffix', suffix: phrases.tapSuffix },
    (isWorthIt || isDemanded('create_memory')) && {
      type: 'create_memory',
      memory_content: memory,
      importance_score: isWorthIt ? 7 : 3,
    },
    (ASKS_FOR_POST.test(words) || isDemanded('wx_post_draft')) && composePost(situation),
  ].filter((thought) => thought !== false);
}

/** Answers to what has happened on the moments feed, one for each event line of the prompt. */
export function composeReflection({ system, phrases }: Situation): Action[] {
  const events = system.split('### 待处理事件')[1]?.split('\n') ?? [];
  return events.flatMap((line): Action[] => {
    const comment_content = pick(phrases.comment);
    const commented = /动态ID: ([^,)\s]+)(?:, 评论ID: ([^,)\s]+))?\)/.exec(line);
    if (commented?.[1]) {
      const reply = { type: 'wx_comment', id: commented[1], comment_content };
      return [commented[2] ? { ...reply, reply_to: commented[2] } : reply];
    }
    const posted = /【对方新动态】.*\(ID: ([^)\s]+)\)/.exec(line)?.[1];
    return posted
      ? [
          { type: 'wx_like', id: posted },
          { type: 'wx_comment', id: posted, comment_content },
        ]
      : [];
  });
}
