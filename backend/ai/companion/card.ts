import { readField } from './readPrompt';
import { joinSentences, toSentences, withFullStop } from './sentences';

const longest = 120;

/** A role in a few words, out of what its author has written. */
export function composeCard(request: string): string {
  const readFirst = (label: string) => toSentences(readField(request, [label]))[0] ?? '';
  const habit = readField(request, ['口頭禪'])
    .split(/[;；\n]/)[0]
    ?.trim();
  const parts: string[] = [
    withFullStop(readField(request, ['角色'])),
    readFirst('角色設定'),
    readFirst('說話風格'),
    habit ? `常說「${habit}」。` : '',
  ];
  return parts
    .filter(Boolean)
    .reduce((card, part) =>
      card.length + part.length < longest ? joinSentences(card, part) : card,
    );
}
