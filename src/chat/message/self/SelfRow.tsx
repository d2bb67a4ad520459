import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { QuotedMessage } from '@/model';
import { Avatar } from '@/ui/kit';
import { QuotedMessagePreview } from '../content/QuotedMessagePreview';
import { MsgTag } from '../receipt/MsgTag';

interface SelfRowProps {
  recalled?: boolean;
  quotedMessage?: QuotedMessage;
  children: ReactNode;
}

/** A bubble of the user at the right edge, with its state and the user's picture. */
export function SelfRow({ recalled, quotedMessage, children }: SelfRowProps) {
  const { t } = useTranslation();
  const { avatar } = useProfile().profile;
  return (
    <View role="group" accessibilityLabel={t('我')}>
      <View className="max-w-[85%] flex-row items-center gap-2 self-end">
        <MsgTag right recalled={recalled} />
        {children}
        <View className="self-start">
          <Avatar uri={avatar} size={30} />
        </View>
      </View>
      <QuotedMessagePreview quotedMessage={quotedMessage} />
    </View>
  );
}
