import { GlassComposerLayout } from './bar/GlassComposerLayout';
import { LegacyComposerLayout } from './bar/LegacyComposerLayout';
import { useComposer } from './bar/useComposer';
import { ComposerContainer } from './panels/PanelBox';
import type { ChatBarProps } from './types';

interface ChatBarBaseProps extends ChatBarProps {
  appearance: 'glass' | 'legacy';
}

/** The composer, in which users write, record and send messages. */
export function ChatBarBase({ appearance, ...props }: ChatBarBaseProps) {
  const bar = useComposer(props);
  return (
    <ComposerContainer>
      {appearance === 'glass' ? (
        <GlassComposerLayout bar={bar} />
      ) : (
        <LegacyComposerLayout bar={bar} />
      )}
    </ComposerContainer>
  );
}
