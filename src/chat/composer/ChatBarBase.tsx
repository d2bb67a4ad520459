import { GlassLayout } from './bar/GlassLayout';
import { LegacyLayout } from './bar/LegacyLayout';
import { useChatBar } from './bar/useChatBar';
import { AbovePanel } from './panels/PanelBox';
import type { ChatBarProps } from './types';

interface ChatBarBaseProps extends ChatBarProps {
  appearance: 'glass' | 'legacy';
}

/** The bar at the foot of a chat in which the user writes, speaks and sends. */
export function ChatBarBase({ appearance, ...props }: ChatBarBaseProps) {
  const bar = useChatBar(props);
  return (
    <AbovePanel>
      {appearance === 'glass' ? <GlassLayout bar={bar} /> : <LegacyLayout bar={bar} />}
    </AbovePanel>
  );
}
