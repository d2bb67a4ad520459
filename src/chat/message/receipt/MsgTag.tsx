import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMessageContext } from '../MessageContext';
import { DefaultTag } from './DefaultTag';
import { ResendButton } from './ResendButton';

interface MsgTagProps {
  /** The bubble is the user's. */
  right?: boolean;
  recalled?: boolean;
}

/** The role was blocking the user when this was sent. */
function BlockedBadge() {
  const { t } = useTranslation();
  return (
    <View
      role="img"
      accessibilityLabel={t('对方未收到')}
      className="h-5 w-5 items-center justify-center rounded-full bg-danger"
    >
      <Text className="text-[13px] font-bold leading-4 text-white">!</Text>
    </View>
  );
}

/** What stands beside a bubble: a failure to mend, or when the message was written and read. */
export function MsgTag({ right = false, recalled }: MsgTagProps) {
  const { message, unread, delivery, onResend } = useMessageContext();
  if (delivery === 'failed') return <ResendButton onPress={onResend} />;
  if (message.blockedWhenSent) return <BlockedBadge />;
  return (
    <DefaultTag
      createdAt={message.createdAt}
      unread={unread}
      waiting={delivery === 'waiting'}
      recalled={recalled}
      sender={right ? 'user' : 'role'}
    />
  );
}
