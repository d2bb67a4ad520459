import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { QuotedMessage } from '@/model';
import { Avatar } from '@/ui/kit';
import { nameSpeaker } from '../frames/nameSpeaker';
import { useMessageContext } from '../MessageContext';
import { QuotedMessagePreview } from '../quote/QuotedMessagePreview';

interface SelfRowProps {
  /** What tells of the message beside its bubble. */
  tag?: ReactNode;
  /** Has most of the row's width for itself. */
  isWide?: boolean;
  quotedMessage?: QuotedMessage;
  /** The bubble. */
  children: ReactNode;
  /** Stands under the row. */
  note?: ReactNode;
}

/** A bubble of the user at the right edge, beside the user's picture. */
export function SelfRow({ tag, isWide, quotedMessage, children, note }: SelfRowProps) {
  const { t } = useTranslation();
  const { user } = useMessageContext();
  return (
    <View {...nameSpeaker(t('我'))}>
      <View
        className={cn(
          'flex-row items-center gap-2 self-end',
          // As in "RoleBubble", phones keep the room beside the words free from the start.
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
