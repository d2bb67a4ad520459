import { getPromptField } from './getPromptField';
import { addFullStop, getFirstParagraphSentences, joinSentences } from './sentences';

const MAX_ROLE_SUMMARY_LENGTH = 120;

/** Summarizes a role's persona in a few words, for the prompts of group chats. */
export function composeShortRoleSummary(request: string): string {
  const readFirst = (label: string) =>
    getFirstParagraphSentences(getPromptField(request, [label]))[0] ?? '';
  const habit = getPromptField(request, ['口頭禪'])
    .split(/[;；\n]/)[0]
    ?.trim();
  const parts: string[] = [
    addFullStop(getPromptField(request, ['角色'])),
    readFirst('角色設定'),
    readFirst('說話風格'),
    habit ? `常說「${habit}」。` : '',
  ];
  return parts
    .filter(Boolean)
    .reduce((card, part) =>
      card.length + part.length < MAX_ROLE_SUMMARY_LENGTH ? joinSentences(card, part) : card,
    );
}
