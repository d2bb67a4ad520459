import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { QuotedMessage } from '@/model';
import { Avatar } from '@/ui/kit';
import { getSenderAccessibilityProps } from '../frames/getSenderAccessibilityProps';
import { useMessageContext } from '../MessageContext';
import { QuotedMessagePreview } from '../quote/QuotedMessagePreview';

interface UserMessageRowProps {
  /** The element next to the bubble: the time with the read receipt, or an error. */
  tag?: ReactNode;
  /**
   * Whether the content may use the full width of the row, as cards and images do. Text bubbles
   * leave space for `tag`.
   */
  isWide?: boolean;
  quotedMessage?: QuotedMessage;
  children: ReactNode;
  /** A notice below the message, for example that an image could not be loaded. */
  note?: ReactNode;
}

export function UserMessageRow({
  tag,
  isWide,
  quotedMessage,
  children,
  note,
}: UserMessageRowProps) {
  const { t } = useTranslation();
  const { user } = useMessageContext();
  return (
    <View {...getSenderAccessibilityProps(t('我'))}>
      <View
        className={cn(
          'flex-row items-center gap-2 self-end',
          // On phones, reserve the space for the tag and the avatar with a fixed padding. Otherwise
          // React Native would make the bubble too wide.
          isWide ? 'ml-4' : 'max-w-[85%] native:pr-[86px]',
        )}
      >
        {tag}
        {children}
        <View className={cn('self-start', !isWide && 'native:-mr-[86px]')}>
          <Avatar uri={user?.avatar} size={30} name={user?.name} />
        </View>
      </View>
      {quotedMessage ? (
        <QuotedMessagePreview variant="message" quotedMessage={quotedMessage} />
      ) : null}
      {note}
    </View>
  );
}
