import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { EyeIcon } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { FieldLabel } from './FieldLabel';

type BadgeVariant = 'private' | 'public';

interface FieldBlockProps {
  title: string;
  required?: boolean;
  subtitle?: string;
  /** A label that says whether the text is public or private. */
  badge?: string;
  badgeVariant?: BadgeVariant;
  children: ReactNode;
}

/** The text colours of the badge that marks a text as public. */
const PUBLIC_BADGE_TEXT_COLORS = { light: '#106E9C', dark: '#8AD8FF' };

function Badge({ text, variant }: { text: string; variant?: BadgeVariant }) {
  const { colorScheme } = useTheme();
  const textColor = variant === 'public' ? PUBLIC_BADGE_TEXT_COLORS[colorScheme] : undefined;
  return (
    <View
      className={cn(
        'min-h-[22px] shrink flex-row items-center gap-1 rounded-full px-2 py-0.5',
        textColor ? 'bg-info/15' : 'bg-text/5',
      )}
    >
      {variant ? (
        <EyeIcon size={13} color={textColor} isCrossedOut={variant === 'private'} />
      ) : null}
      <Text
        className="shrink text-[11px] leading-4 text-text/75"
        style={textColor ? { color: textColor } : undefined}
      >
        {text}
      </Text>
    </View>
  );
}

/** A form field with its title, badge and subtitle. `children` is the input itself. */
export const FieldBlock = ({
  title,
  required,
  subtitle,
  badge,
  badgeVariant,
  children,
}: FieldBlockProps) => (
  <View className="py-4">
    <View className="flex-row flex-wrap items-center justify-between gap-x-2 gap-y-1">
      <FieldLabel text={title} required={required} />
      {badge ? <Badge text={badge} variant={badgeVariant} /> : null}
    </View>
    {subtitle ? (
      <ThemedText type="comment" className="text-text/70">
        {subtitle}
      </ThemedText>
    ) : null}
    {children}
  </View>
);
