import { readContent } from '@/model';
import { toGroupWords } from '../director';

/** What a message says in words. The group answers nothing that says nothing. */
export function getSpokenText(content: string): string {
  const action = readContent(content);
  // A picture or a recording says what was understood of it.
  return action.type === 'user_image' || action.type === 'user_voice'
    ? (action.completion?.trim() ?? '')
    : toGroupWords(action);
}
