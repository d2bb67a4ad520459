import { GlassLayout } from './bar/GlassLayout';
import { LegacyLayout } from './bar/LegacyLayout';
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
      {appearance === 'glass' ? <GlassLayout bar={bar} /> : <LegacyLayout bar={bar} />}
    </ComposerContainer>
  );
}
