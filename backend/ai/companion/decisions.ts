import { pick } from './pick';
import { joinSentences } from './sentences';
import type { Situation } from './Situation';

const bubbles = (lines: string) => lines.split(' | ');

const inOneBubble = (lines: string) => bubbles(lines).reduce(joinSentences);

/** A role that has blocked the user forgives who asks for it. */
export function decideUnblocking({ phrases, hearing, words }: Situation): string {
  return JSON.stringify(
    hearing.topics.apology.test(words)
      ? {
          action: 'unblock_and_reply',
          message: inOneBubble(pick(phrases.forgiving)),
          status: pick(phrases.statuses),
        }
      : { action: 'keep_blocked' },
  );
}

/** A role takes money unless the note says that it should not. */
export function decideTransfer({ phrases, words, said }: Situation): string {
  const note = /note：(.*)/.exec(words)?.[1] ?? '';
  const isUnwanted = /decline|return it|退回|不要收|返して|거절|tolak/i.test(note);
  return JSON.stringify({
    action: isUnwanted ? 'reject' : 'accept',
    messages: bubbles(pick(isUnwanted ? phrases.returningTransfer : phrases.forTransfer, said)),
  });
}

/** The texts that can still be read in a broken reply, in the wanted structure. */
export function repairReply({ system, words }: Situation): string {
  const contents = [...words.matchAll(/"content"\s*:?\s*"((?:[^"\\]|\\.)*)"?/g)];
  const messages = contents.map(([, content]) => ({ type: 'text', content }));
  const isObject = system.includes('"reflection"') || system.includes('reflection');
  return JSON.stringify(isObject ? { messages, thoughts: [], reflection: [] } : messages);
}
