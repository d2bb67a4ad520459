import type { PrimitiveAtom } from 'jotai';
import { memo, useEffect, useEffectEvent, useRef } from 'react';
import { useAtomValue } from '@/core/state';
import { ComposerField } from './ComposerField';
import type { ComposerFieldProps } from './composerFieldProps';

/** Another role's text is mostly as empty as the one before. */
const Field = memo(ComposerField);

interface DraftFieldProps extends Omit<ComposerFieldProps, 'value'> {
  draft: PrimitiveAtom<string>;
  /** The user has typed an "@" at the end of the text. */
  onMentionTrigger?: () => void;
}

/** The text field with what the user has written so far. For each key it is drawn alone. */
export function DraftField({ draft, onMentionTrigger, ...field }: DraftFieldProps) {
  const text = useAtomValue(draft);
  useMentionTrigger(text, onMentionTrigger);
  return <Field {...field} value={text} />;
}

/** Deleting back to an "@" is no call for a list of members. */
function useMentionTrigger(text: string, onMentionTrigger?: () => void) {
  const known = useRef(text);
  const trigger = useEffectEvent(() => onMentionTrigger?.());
  useEffect(() => {
    const before = known.current;
    known.current = text;
    if (text.endsWith('@') && !before.endsWith('@') && text.length >= before.length) trigger();
  }, [text]);
}
