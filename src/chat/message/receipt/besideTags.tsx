import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { FilledIcon, HollowIcon } from './receiptIcons';
import { getReadLabel, getTime, type TagProps } from './tagProps';

/* What stands beside a bubble: when the message was written, and whether it was read. */

const TIME_COLOR = '#9D9D9D';
const QUIET = { light: TIME_COLOR, dark: '#474747' };

interface ColumnProps extends Pick<TagProps, 'sender'> {
  className: string;
  children: ReactNode;
}

const Column = ({ sender, className, children }: ColumnProps) => (
  <View className={cn(sender === 'user' ? 'items-end' : 'items-start', className)}>{children}</View>
);

const Chip = ({ children }: { children: string }) => (
  <ThemedText type="xs" className="overflow-hidden rounded bg-surface/50 px-1 py-0.5 text-text/70">
    {children}
  </ThemedText>
);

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
    <Column sender={props.sender} className="gap-2">
      {time ? <Chip>{time}</Chip> : null}
      {props.hideReadStatus ? null : <Chip>{t(getReadLabel(props))}</Chip>}
    </Column>
  );
}

export function SidebarTag(props: TagProps) {
  const { t } = useTranslation();
  const color = QUIET[useThemeContext().colorScheme];
  return (
    <Column sender={props.sender} className="gap-1">
      {props.hideReadStatus ? null : <Line color={color}>{t(getReadLabel(props))}</Line>}
      <Line color={color}>{getTime(props)}</Line>
    </Column>
  );
}

interface MarkedTagProps extends TagProps {
  mark: ReactNode;
  textColor: string;
  className: string;
}

/** The mark is the same for every message, except for one that has not left the device. */
function MarkedTag({ mark, textColor, className, ...props }: MarkedTagProps) {
  const { t } = useTranslation();
  const state = props.waiting ? <Line color={textColor}>{t(getReadLabel(props))}</Line> : mark;
  return (
    <Column sender={props.sender} className={className}>
      {props.hideReadStatus ? null : state}
      <Line color={textColor}>{getTime(props)}</Line>
    </Column>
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
