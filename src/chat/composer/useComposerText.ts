import { useAtom, type PrimitiveAtom } from 'jotai';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TextInput } from 'react-native';
import { store } from '@/core/state';
import { toast } from '@/platform/toast';
import type { Selection } from './composerFieldProps';

/** Characters of one message. */
export const MAX_TEXT_LENGTH = 300;

const TOAST_ID = 'composer-text';

/** The text that the user writes, with its cursor, and how it is sent. */
export function useComposerText(
  draft: PrimitiveAtom<string>,
  submit: (content: string) => string | undefined,
) {
  const { t } = useTranslation();
  const field = useRef<TextInput>(null);
  const [text, setText] = useAtom(draft);
  const [selection, setSelection] = useState<Selection>();
  const cursor = useRef(0);
  /** Nothing was written since the last message left, so that a second press means nothing. */
  const isSent = useRef(false);

  const change = (next: string) => {
    isSent.current = false;
    setText(next);
  };

  const moveCursor = ({ end }: Selection) => {
    cursor.current = end;
    setSelection(undefined);
  };

  /** Writes both marks of a pair and puts the cursor between them. */
  const insertPair = (opening: string, closing: string) => {
    const position = Math.min(cursor.current, text.length);
    const between = position + opening.length;
    change(text.slice(0, position) + opening + closing + text.slice(position));
    cursor.current = between;
    setSelection({ start: between, end: between });
    field.current?.focus();
  };

  const send = () => {
    // A second press may come before the field is drawn again.
    const content = store.get(draft).trim();
    if (!content) {
      if (!isSent.current) toast.error(t('消息不能为空'), { id: TOAST_ID });
      return;
    }
    if (content.length > MAX_TEXT_LENGTH) {
      toast.error(t('消息最多{{max}}个字，请删减后再发送', { max: MAX_TEXT_LENGTH }), {
        id: TOAST_ID,
      });
      return;
    }
    if (submit(content) === undefined) return;
    setText('');
    setSelection(undefined);
    cursor.current = 0;
    isSent.current = true;
  };

  return { field, text, change, selection, moveCursor, insertPair, send };
}
