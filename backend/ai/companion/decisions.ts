import { joinSentences } from './joinSentences';
import { pick } from './pick';
import type { Situation } from './readPrompt';

const bubbles = (lines: string) => lines.split(' | ');

const inOneBubble = (lines: string) => bubbles(lines).reduce(joinSentences);

/** A role that has blocked the user forgives who asks for it. */
export function decideUnblocking({ phrases, words }: Situation): string {
  const isSorry = /sorry|apologi|forgive|對不起|抱歉|原諒|ごめん|미안|maaf/i.test(words);
  return JSON.stringify(
    isSorry
      ? {
          action: 'unblock_and_reply',
          message: inOneBubble(pick(phrases.forgiving)),
          status: phrases.status.content,
        }
      : { action: 'keep_blocked' },
  );
}

/** A role takes money unless the note says that it should not. */
export function decideTransfer({ phrases, words }: Situation): string {
  const note = /note：(.*)/.exec(words)?.[1] ?? '';
  const isUnwanted = /decline|return it|退回|不要收|返して|거절|tolak/i.test(note);
  return JSON.stringify({
    action: isUnwanted ? 'reject' : 'accept',
    messages: bubbles(pick(isUnwanted ? phrases.returningTransfer : phrases.forTransfer)),
  });
}

/** The texts that can still be read in a broken reply, in the wanted structure. */
export function repairReply({ system, words }: Situation): string {
  const contents = [...words.matchAll(/"content"\s*:?\s*"((?:[^"\\]|\\.)*)"?/g)];
  const messages = contents.map(([, content]) => ({ type: 'text', content }));
  const isObject = system.includes('"reflection"') || system.includes('reflection');
  return JSON.stringify(isObject ? { messages, thoughts: [], reflection: [] } : messages);
}

/** The user's longest lines stand for the whole conversation. */
export function summarise({ phrases, words }: Situation): string {
  const lines = words
    .split('\n')
    .map((line) => /^(?:user|[^:：]{1,20})[:：]\s*(.+)/.exec(line)?.[1] ?? line)
    // What was done without words stands in brackets.
    .filter((line) => !/^[[(（]/.test(line))
    .sort((a, b) => b.length - a.length)
    .slice(0, 3)
    .map((line) => line.slice(0, 60));
  return phrases.summary.replace('{words}', () => lines.join(' / '));
}
