import type { PrimitiveAtom } from 'jotai';
import { memo } from 'react';
import { useAtomValue } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { ComposerField } from './ComposerField';
import type { ComposerFieldProps } from './composerFieldProps';

/** Memoized, so that the field does not re-render whenever the composer does. */
const MemoizedField = memo(ComposerField);

interface ComposerDraftFieldProps extends Omit<ComposerFieldProps, 'value'> {
  draftAtom: PrimitiveAtom<string>;
}

/** The text field with the draft. Only this component re-renders for each keystroke. */
export function ComposerDraftField({
  draftAtom,
  ref,
  selection,
  autoFocus,
  placeholder,
  ...callbacks
}: ComposerDraftFieldProps) {
  const draft = useAtomValue(draftAtom);
  const stableCallbacks = useStableCallbacks(callbacks);
  return (
    <MemoizedField
      ref={ref}
      value={draft}
      selection={selection}
      autoFocus={autoFocus}
      placeholder={placeholder}
      {...stableCallbacks}
    />
  );
}
