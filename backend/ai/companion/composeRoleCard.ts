import { readPromptField } from './readPromptField';
import { addFullStop, joinSentences, readFirstParagraph } from './sentences';

const MAX_CARD_LENGTH = 120;

/** Summarizes a role's persona in a few words, for the prompts of groups. */
export function composeRoleCard(request: string): string {
  const readFirst = (label: string) =>
    readFirstParagraph(readPromptField(request, [label]))[0] ?? '';
  const habit = readPromptField(request, ['口頭禪'])
    .split(/[;；\n]/)[0]
    ?.trim();
  const parts: string[] = [
    addFullStop(readPromptField(request, ['角色'])),
    readFirst('角色設定'),
    readFirst('說話風格'),
    habit ? `常說「${habit}」。` : '',
  ];
  return parts
    .filter(Boolean)
    .reduce((card, part) =>
      card.length + part.length < MAX_CARD_LENGTH ? joinSentences(card, part) : card,
    );
}
