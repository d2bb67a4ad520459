import type { PrimitiveAtom } from 'jotai';
import { memoizeUntilSignOut } from '@/core/events';
import { atomStore } from '@/core/state';
import { insertAboveDraft } from './draft';

/**
 * Texts that were refused, either by moderation or by the server during the upload. The keys are
 * message ids, oldest first.
 */
type TextsByMessageId = ReadonlyMap<string, string>;

/**
 * Refused texts that were still in the composer when the user left the chat, by chat id. Only kept
 * in memory, so they are lost when the app closes.
 */
const getRefusedTextsByChat = memoizeUntilSignOut(() => new Map<string, TextsByMessageId>());

/**
 * The texts of one chat that moderation or the server has refused. Their messages are deleted, and
 * the texts are back in the composer, where the user can change them and send them again.
 */
export class MessageTextsRefusedByModeration {
  private readonly texts = new Map<string, string>();

  constructor(
    private readonly chatId: string,
    /** The text in the composer. */
    private readonly draft: PrimitiveAtom<string>,
  ) {}

  /** Puts refused texts into the composer, above the text that the user is writing. */
  add(refused: TextsByMessageId): void {
    refused.forEach((text, messageId) => this.texts.set(messageId, text));
    insertAboveDraft(this.draft, [...refused.values()]);
  }

  /**
   * Replaces the refused text of a message in the composer with `newText`. If the composer no
   * longer contains the refused text, appends `newText`. Returns false if the message was not
   * refused.
   */
  edit(messageId: string, newText: string): boolean {
    const oldText = this.texts.get(messageId);
    if (oldText === undefined) return false;
    this.texts.set(messageId, newText);
    atomStore.set(this.draft, (written) =>
      written.includes(oldText)
        ? written.replace(oldText, () => newText)
        : [written, newText].filter(Boolean).join('\n'),
    );
    return true;
  }

  /**
   * Saves the refused texts that are still in the composer, because closing the chat clears the
   * composer. `restore` puts the texts back when the chat opens again.
   */
  keep(): void {
    let draft = atomStore.get(this.draft);
    const left = [...this.texts].filter(([, text]) => {
      const isInDraft = draft.includes(text);
      // Two refused texts can be equal. Remove each text that was found, so that a text that occurs
      // once in the draft does not count twice.
      draft = draft.replace(text, '');
      return isInDraft;
    });
    if (left.length > 0) getRefusedTextsByChat().set(this.chatId, new Map(left));
  }

  /**
   * Call this when the chat opens. Restores the refused texts that `keep` has saved, unless the
   * composer already contains text.
   */
  restore(): void {
    const kept = getRefusedTextsByChat().get(this.chatId);
    getRefusedTextsByChat().delete(this.chatId);
    if (kept && !atomStore.get(this.draft)) this.add(kept);
  }
}
