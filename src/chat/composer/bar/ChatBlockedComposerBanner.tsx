import { View } from 'react-native';
import { cn } from '@/core/app';
import { AdaptiveGlass, ThemedText } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { textSize } from '@/ui/theme/textSize';

export type BannerVariant = 'audit' | 'glass' | 'legacy';

interface ChatBlockedComposerBannerProps {
  text: string;
  variant?: BannerVariant;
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
  const { colors } = useTheme();
  const notice = (
    <ThemedText
      type="sm"
      className={cn('text-center', variant === 'audit' ? 'text-primary' : 'text-primary/80')}
      style={{ lineHeight: textSize(16) }}
    >
      {text}
    </ThemedText>
  );
  if (variant === 'glass') {
    return (
      <View pointerEvents="none" className="items-center px-4 pb-1">
        <AdaptiveGlass
          fallbackColor={rgbToRgba(colors.surface, 0.8)}
          style={{ borderRadius: 20, paddingVertical: 4, paddingHorizontal: 24 }}
        >
          {notice}
        </AdaptiveGlass>
      </View>
    );
  }
  const { box, leastBottom } = VARIANTS[variant];
  return (
    <View
      className={cn('w-full', box)}
      style={{ paddingBottom: Math.max(bottomInset, leastBottom) }}
    >
      {notice}
    </View>
  );
}
