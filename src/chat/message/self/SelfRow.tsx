import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { QuotedMessage } from '@/model';
import { Avatar } from '@/ui/kit';
import { getAuthorLabelProps } from '../frames/getAuthorLabelProps';
import { useMessageContext } from '../MessageContext';
import { QuotedMessagePreview } from '../quote/QuotedMessagePreview';

interface SelfRowProps {
  /** The time, the read receipt or the error beside the bubble. */
  tag?: ReactNode;
  /**
   * Whether the content has a fixed width, like cards and images. Texts leave more space for the
   * tag.
   */
  isWide?: boolean;
  quotedMessage?: QuotedMessage;
  children: ReactNode;
  /** A line below the row. */
  note?: ReactNode;
}

/** A row with the user's bubble and avatar, aligned to the right. */
export function SelfRow({ tag, isWide, quotedMessage, children, note }: SelfRowProps) {
  const { t } = useTranslation();
  const { user } = useMessageContext();
  return (
    <View {...getAuthorLabelProps(t('我'))}>
      <View
        className={cn(
          'flex-row items-center gap-2 self-end',
          // On phones, a fixed padding reserves the space for the tag and the avatar. See
          // `RoleBubble` for the reason.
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
