import { pickUnusedLine } from './pickUnusedLine';
import { joinSentences } from './sentences';
import type { ParsedPrompt } from './ParsedPrompt';

const splitIntoChatMessages = (lines: string) => lines.split(' | ');

const joinIntoSingleChatMessage = (lines: string) =>
  splitIntoChatMessages(lines).reduce(joinSentences);

/** Decides whether a role unblocks the user. An apology is enough. */
export function composeUnblockDecision({ phrases, patterns, text }: ParsedPrompt): string {
  return JSON.stringify(
    patterns.topics.apology.test(text)
      ? {
          action: 'unblock_and_reply',
          message: joinIntoSingleChatMessage(pickUnusedLine(phrases.forgiving)),
          status: pickUnusedLine(phrases.statuses),
        }
      : { action: 'keep_blocked' },
  );
}

/**
 * Decides whether a role accepts a transfer. Declines only if the transfer's note asks for that.
 */
export function composeMoneyTransferDecision({
  phrases,
  text,
  spokenBefore,
}: ParsedPrompt): string {
  const note = /note：(.*)/.exec(text)?.[1] ?? '';
  const isDeclined = /decline|return it|退回|不要收|返して|거절|tolak/i.test(note);
  return JSON.stringify({
    action: isDeclined ? 'reject' : 'accept',
    messages: splitIntoChatMessages(
      pickUnusedLine(isDeclined ? phrases.returningTransfer : phrases.forTransfer, spokenBefore),
    ),
  });
}

/** Builds valid JSON from the message texts that are still readable in a broken reply. */
export function answerJsonRepairPrompt({ system, text }: ParsedPrompt): string {
  const contents = [...text.matchAll(/"content"\s*:?\s*"((?:[^"\\]|\\.)*)"?/g)];
  const messages = contents.map(([, content]) => ({ type: 'text', content }));
  const isObject = system.includes('"reflection"') || system.includes('reflection');
  return JSON.stringify(isObject ? { messages, thoughts: [], reflection: [] } : messages);
}
