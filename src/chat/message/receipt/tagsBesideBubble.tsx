import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { FilledIcon, HollowIcon } from './receiptIcons';
import {
  getReadStatusTranslationKey,
  getReceiptTime,
  type ReceiptTagProps,
} from './receiptTagProps';

/* The read receipts that are shown next to a bubble. Each one belongs to a style that users choose. */

const TIME_COLOR = '#9D9D9D';
const MUTED_COLORS = { light: TIME_COLOR, dark: '#474747' };

const getAlignment = ({ sender }: ReceiptTagProps) =>
  sender === 'user' ? 'items-end' : 'items-start';

const LABEL_CLASSES = 'overflow-hidden rounded bg-surface/50 px-1 py-0.5 text-text/70';

const ReceiptText = ({ color, children }: { color: string; children?: string }) =>
  children ? (
    <ThemedText type="xs" color={color}>
      {children}
    </ThemedText>
  ) : null;

export function DefaultTag(props: ReceiptTagProps) {
  const { t } = useTranslation();
  const time = getReceiptTime(props);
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
export function SidebarTag(props: ReceiptTagProps) {
  const { t } = useTranslation();
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <View className={cn('gap-1', getAlignment(props))}>
      {props.hideReadStatus ? null : (
        <ReceiptText color={color}>{t(getReadStatusTranslationKey(props))}</ReceiptText>
      )}
      <ReceiptText color={color}>{getReceiptTime(props)}</ReceiptText>
    </View>
  );
}

interface ReceiptWithIconProps extends ReceiptTagProps {
  icon: ReactNode;
  textColor: string;
  className: string;
}

/**
 * A read receipt with an icon, which looks the same for read and unread messages. While a message
 * waits for the network, a text replaces the icon.
 */
function ReceiptWithIcon({ icon, textColor, className, ...props }: ReceiptWithIconProps) {
  const { t } = useTranslation();
  const state = props.waiting ? (
    <ReceiptText color={textColor}>{t(getReadStatusTranslationKey(props))}</ReceiptText>
  ) : (
    icon
  );
  return (
    <View className={cn(getAlignment(props), className)}>
      {props.hideReadStatus ? null : state}
      <ReceiptText color={textColor}>{getReceiptTime(props)}</ReceiptText>
    </View>
  );
}

export function HollowTag(props: ReceiptTagProps) {
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <ReceiptWithIcon
      {...props}
      icon={<HollowIcon color={color} />}
      textColor={color}
      className="gap-1 self-stretch pt-1"
    />
  );
}

export const FilledTag = (props: ReceiptTagProps) => (
  <ReceiptWithIcon {...props} icon={<FilledIcon />} textColor={TIME_COLOR} className="gap-0.5" />
);
