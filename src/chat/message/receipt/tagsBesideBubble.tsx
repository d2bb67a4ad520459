import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { FilledIcon, HollowIcon } from './receiptIcons';
import {
  formatMessageTime,
  getReadStatusTranslationKey,
  type ReadReceiptLabelProps,
} from './receiptTagProps';

/* The read receipts that are shown next to a bubble. Each one belongs to a style that users choose. */

const TIME_COLOR = '#9D9D9D';
const MUTED_COLORS = { light: TIME_COLOR, dark: '#474747' };

const getAlignment = ({ sender }: ReadReceiptLabelProps) =>
  sender === 'user' ? 'items-end' : 'items-start';

const LABEL_CLASSES = 'overflow-hidden rounded bg-surface/50 px-1 py-0.5 text-text/70';

const ReadReceiptText = ({ color, children }: { color: string; children?: string }) =>
  children ? (
    <ThemedText type="xs" color={color}>
      {children}
    </ThemedText>
  ) : null;

export function DefaultTag(props: ReadReceiptLabelProps) {
  const { t } = useTranslation();
  const time = formatMessageTime(props);
  return (
    <View className={cn('gap-2', getAlignment(props))}>
      {time ? (
        <ThemedText type="xs" className={LABEL_CLASSES}>
          {time}
        </ThemedText>
      ) : null}
      {props.hideReadStatus ? null : (
        <ThemedText type="xs" className={LABEL_CLASSES}>
          {t(getReadStatusTranslationKey(props))}
        </ThemedText>
      )}
    </View>
  );
}

/** The read receipt of the style `SIDEBAR_LABEL`: the read status and the time in small text. */
export function SidebarTag(props: ReadReceiptLabelProps) {
  const { t } = useTranslation();
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <View className={cn('gap-1', getAlignment(props))}>
      {props.hideReadStatus ? null : (
        <ReadReceiptText color={color}>{t(getReadStatusTranslationKey(props))}</ReadReceiptText>
      )}
      <ReadReceiptText color={color}>{formatMessageTime(props)}</ReadReceiptText>
    </View>
  );
}

interface ReadReceiptWithIconProps extends ReadReceiptLabelProps {
  icon: ReactNode;
  textColor: string;
  className: string;
}

/** The icon depends on the style that the user has chosen, not on whether the message was read. */
function ReadReceiptWithIcon({ icon, textColor, className, ...props }: ReadReceiptWithIconProps) {
  const { t } = useTranslation();
  const state = props.waiting ? (
    <ReadReceiptText color={textColor}>{t(getReadStatusTranslationKey(props))}</ReadReceiptText>
  ) : (
    icon
  );
  return (
    <View className={cn(getAlignment(props), className)}>
      {props.hideReadStatus ? null : state}
      <ReadReceiptText color={textColor}>{formatMessageTime(props)}</ReadReceiptText>
    </View>
  );
}

export function HollowTag(props: ReadReceiptLabelProps) {
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <ReadReceiptWithIcon
      {...props}
      icon={<HollowIcon color={color} />}
      textColor={color}
      className="gap-1 self-stretch pt-1"
    />
  );
}

export const FilledTag = (props: ReadReceiptLabelProps) => (
  <ReadReceiptWithIcon
    {...props}
    icon={<FilledIcon />}
    textColor={TIME_COLOR}
    className="gap-0.5"
  />
);
