import type { ReactNode } from 'react';
import {
  ChatBlockedComposerBanner,
  type ComposerBannerVariant,
} from '../../composer/bar/ChatBlockedComposerBanner';

interface ChatLegacyComposerProps {
  blockedStatusText?: string;
  hideComposer?: boolean;
  composerBannerVariant?: ComposerBannerVariant;
  bottomInset?: number;
  children: ReactNode;
}

/** The composer below the list, or a note that explains why the user cannot write. */
export function ChatLegacyComposer({
  blockedStatusText,
  hideComposer = false,
  composerBannerVariant = 'legacy',
  bottomInset = 24,
  children,
}: ChatLegacyComposerProps) {
  if (!hideComposer) return children;
  if (!blockedStatusText) return null;
  return (
    <ChatBlockedComposerBanner
      text={blockedStatusText}
      variant={composerBannerVariant}
      bottomInset={bottomInset}
    />
  );
}
