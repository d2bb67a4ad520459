import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';

interface ChatBlockedComposerBannerProps {
  text: string;
  variant?: 'audit' | 'legacy';
  bottomInset?: number;
}

const VARIANTS = {
  audit: { box: 'rounded-t-2xl bg-surface px-3 pt-3', leastBottom: 24 },
  legacy: {
    box: 'border-b border-black/[0.07] bg-surface/80 px-6 pt-1.5 dark:border-white/[0.07]',
    leastBottom: 6,
  },
};

/** Says why a role cannot be written to, in the composer's place or above it. */
export function ChatBlockedComposerBanner({
  text,
  variant = 'legacy',
  bottomInset = 24,
}: ChatBlockedComposerBannerProps) {
  const { box, leastBottom } = VARIANTS[variant];
  return (
    <View
      className={cn('w-full', box)}
      style={{ paddingBottom: Math.max(bottomInset, leastBottom) }}
    >
      <ThemedText type="sm" className="text-center text-primary" style={{ lineHeight: 16 }}>
        {text}
      </ThemedText>
    </View>
  );
}
