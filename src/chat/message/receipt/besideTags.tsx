import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { FilledIcon, HollowIcon } from './receiptIcons';
import { getReadLabel, getTime, type TagProps } from './tagProps';

/* The receipt styles that are shown beside a bubble, and not inside. */

const TIME_COLOR = '#9D9D9D';
const MUTED_COLORS = { light: TIME_COLOR, dark: '#474747' };

/** Aligns the texts with the side of the bubble. */
const getAlignment = ({ sender }: TagProps) => (sender === 'user' ? 'items-end' : 'items-start');

const LABEL_CLASSES = 'overflow-hidden rounded bg-surface/50 px-1 py-0.5 text-text/70';

const ReceiptLine = ({ color, children }: { color: string; children?: string }) =>
  children ? (
    <ThemedText type="xs" color={color}>
      {children}
    </ThemedText>
  ) : null;

export function DefaultTag(props: TagProps) {
  const { t } = useTranslation();
  const time = getTime(props);
  return (
    <View className={cn('gap-2', getAlignment(props))}>
      {time ? (
        <ThemedText type="xs" className={LABEL_CLASSES}>
          {time}
        </ThemedText>
      ) : null}
      {props.hideReadStatus ? null : (
        <ThemedText type="xs" className={LABEL_CLASSES}>
          {t(getReadLabel(props))}
        </ThemedText>
      )}
    </View>
  );
}

export function SidebarTag(props: TagProps) {
  const { t } = useTranslation();
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <View className={cn('gap-1', getAlignment(props))}>
      {props.hideReadStatus ? null : (
        <ReceiptLine color={color}>{t(getReadLabel(props))}</ReceiptLine>
      )}
      <ReceiptLine color={color}>{getTime(props)}</ReceiptLine>
    </View>
  );
}

interface TagWithIconProps extends TagProps {
  icon: ReactNode;
  textColor: string;
  className: string;
}

/**
 * A receipt with an icon, which is the same for read and unread messages. Waiting messages have a
 * text instead of the icon.
 */
function TagWithIcon({ icon, textColor, className, ...props }: TagWithIconProps) {
  const { t } = useTranslation();
  const state = props.waiting ? (
    <ReceiptLine color={textColor}>{t(getReadLabel(props))}</ReceiptLine>
  ) : (
    icon
  );
  return (
    <View className={cn(getAlignment(props), className)}>
      {props.hideReadStatus ? null : state}
      <ReceiptLine color={textColor}>{getTime(props)}</ReceiptLine>
    </View>
  );
}

export function HollowTag(props: TagProps) {
  const color = MUTED_COLORS[useThemeContext().colorScheme];
  return (
    <TagWithIcon
      {...props}
      icon={<HollowIcon color={color} />}
      textColor={color}
      className="gap-1 self-stretch pt-1"
    />
  );
}

export const FilledTag = (props: TagProps) => (
  <TagWithIcon {...props} icon={<FilledIcon />} textColor={TIME_COLOR} className="gap-0.5" />
);
