import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import { EmbeddedCheckIcon, EmbeddedUnreadIcon } from './receiptIcons';
import {
  formatMessageTime,
  getReadStatusTranslationKey,
  type ReadReceiptLabelProps,
} from './receiptTagProps';

/** The time and the read receipt on one line, for display inside a bubble. */
export function EmbeddedTag(props: ReadReceiptLabelProps) {
  const { t } = useTranslation();
  const { sender, recalled, unread, hideReadStatus } = props;
  const color = props.color ?? (sender === 'user' ? '#ffffff' : '#9D9D9D');
  const label = recalled ? t(getReadStatusTranslationKey(props)) : formatMessageTime(props);
  const StatusIcon = unread ? EmbeddedUnreadIcon : EmbeddedCheckIcon;
  return (
    <View className="flex-row items-center gap-[3px]">
      {label ? (
        <ThemedText type="xs" color={color} className="opacity-80">
          {label}
        </ThemedText>
      ) : null}
      {recalled || hideReadStatus ? null : <StatusIcon color={color} />}
    </View>
  );
}
