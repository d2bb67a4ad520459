import type { ReactNode } from 'react';
import { View } from 'react-native';
import {
  ChatBlockedComposerBanner,
  type ComposerBannerVariant,
} from '../../composer/bar/ChatBlockedComposerBanner';
import { ChatComposerOverlay } from './ChatComposerOverlay';

const MIN_BOTTOM_PADDING = 10;

interface ChatGlassComposerProps {
  blockedStatusText?: string;
  hideComposer?: boolean;
  composerBannerVariant?: ComposerBannerVariant;
  bottomInset: number;
  onHeightChange: (height: number) => void;
  children: ReactNode;
}

/**
 * In the glass design, shows the composer (the field for new messages) in front of the message
 * list. If the user cannot write (`hideComposer`), shows the reason in place of the composer.
 */
export function ChatGlassComposer({
  blockedStatusText,
  hideComposer = false,
  composerBannerVariant = 'glass',
  bottomInset,
  onHeightChange,
  children,
}: ChatGlassComposerProps) {
  const notice = blockedStatusText ? (
    <ChatBlockedComposerBanner
      text={blockedStatusText}
      variant={composerBannerVariant}
      bottomInset={bottomInset}
    />
  ) : (
    <View style={{ height: Math.max(bottomInset, MIN_BOTTOM_PADDING) }} />
  );
  return (
    <ChatComposerOverlay onHeightChange={onHeightChange}>
      {hideComposer ? notice : children}
    </ChatComposerOverlay>
  );
}
