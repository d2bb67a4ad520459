import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import {
  ChatBlockedComposerBanner,
  type BannerVariant,
} from '../../composer/bar/ChatBlockedComposerBanner';
import { ChatComposerOverlay } from './ChatComposerOverlay';

const LEAST_SPACE = 10;

interface ChatGlassComposerProps {
  blockedStatusText?: string;
  hideComposer?: boolean;
  composerBannerVariant?: BannerVariant;
  bottomInset: number;
  onHeightChange: (height: number) => void;
  panelHeight: SharedValue<number>;
  children: ReactNode;
}

/** The composer over the list, or why there is none. */
export function ChatGlassComposer({
  blockedStatusText,
  hideComposer = false,
  composerBannerVariant = 'glass',
  bottomInset,
  onHeightChange,
  panelHeight,
  children,
}: ChatGlassComposerProps) {
  if (!hideComposer) {
    return (
      <ChatComposerOverlay
        // An open panel moves the list by itself.
        onHeightChange={(height) => panelHeight.get() === 0 && onHeightChange(height)}
      >
        {children}
      </ChatComposerOverlay>
    );
  }
  return (
    <ChatComposerOverlay onHeightChange={onHeightChange}>
      {blockedStatusText ? (
        <ChatBlockedComposerBanner
          text={blockedStatusText}
          variant={composerBannerVariant}
          bottomInset={bottomInset}
        />
      ) : (
        <View style={{ height: Math.max(bottomInset, LEAST_SPACE) }} />
      )}
    </ChatComposerOverlay>
  );
}
