import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { FilledIcon, HollowIcon } from './receiptIcons';
import { getReadLabel, getTime, type TagProps } from './tagProps';

/* Receipt styles that are shown beside a bubble. */

const TIME_COLOR = '#9D9D9D';
const QUIET = { light: TIME_COLOR, dark: '#474747' };

/** Aligns the texts with the side of the bubble. */
const columnOf = ({ sender }: TagProps) => (sender === 'user' ? 'items-end' : 'items-start');

const CHIP = 'overflow-hidden rounded bg-surface/50 px-1 py-0.5 text-text/70';

const Line = ({ color, children }: { color: string; children?: string }) =>
  children ? (
    <ThemedText type="xs" color={color}>
      {children}
    </ThemedText>
  ) : null;

export function DefaultTag(props: TagProps) {
  const { t } = useTranslation();
  const time = getTime(props);
  return (
    <View className={cn('gap-2', columnOf(props))}>
      {time ? (
        <ThemedText type="xs" className={CHIP}>
          {time}
        </ThemedText>
      ) : null}
      {props.hideReadStatus ? null : (
        <ThemedText type="xs" className={CHIP}>
          {t(getReadLabel(props))}
        </ThemedText>
      )}
    </View>
  );
}

export function SidebarTag(props: TagProps) {
  const { t } = useTranslation();
  const color = QUIET[useThemeContext().colorScheme];
  return (
    <View className={cn('gap-1', columnOf(props))}>
      {props.hideReadStatus ? null : <Line color={color}>{t(getReadLabel(props))}</Line>}
      <Line color={color}>{getTime(props)}</Line>
    </View>
  );
}

interface MarkedTagProps extends TagProps {
  mark: ReactNode;
  textColor: string;
  className: string;
}

/**
 * A receipt with an icon. The icon does not show whether the message was read. Pending messages
 * have a text instead.
 */
function MarkedTag({ mark, textColor, className, ...props }: MarkedTagProps) {
  const { t } = useTranslation();
  const state = props.waiting ? <Line color={textColor}>{t(getReadLabel(props))}</Line> : mark;
  return (
    <View className={cn(columnOf(props), className)}>
      {props.hideReadStatus ? null : state}
      <Line color={textColor}>{getTime(props)}</Line>
    </View>
  );
}

export function HollowTag(props: TagProps) {
  const color = QUIET[useThemeContext().colorScheme];
  return (
    <MarkedTag
      {...props}
      mark={<HollowIcon color={color} />}
      textColor={color}
      className="gap-1 self-stretch pt-1"
    />
  );
}

export const FilledTag = (props: TagProps) => (
  <MarkedTag {...props} mark={<FilledIcon />} textColor={TIME_COLOR} className="gap-0.5" />
);
