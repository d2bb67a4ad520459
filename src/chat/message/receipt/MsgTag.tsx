import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button } from '@/ui/kit';
import { useMessageContext } from '../MessageContext';
import { ReadReceiptTag } from './readReceipts';
import { ResendButton } from './ResendButton';
import { useReceiptFacts } from './useReceiptFacts';

interface MsgTagProps {
  /** The bubble is the user's. */
  right?: boolean;
  recalled?: boolean;
  /** What the message needs beside its own upload has failed, such as that of its file. */
  hasError?: boolean;
  onErrorPress?: () => void;
  /** The bubble above tells of the message's way; what else went wrong still shows. */
  hideBasicInfo?: boolean;
  hideReadStatus?: boolean;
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
      <Text
        allowFontScaling={false}
        className="font-bold text-white [font-size:13px] [line-height:16px]"
      >
        !
      </Text>
    </View>
  );
}

/** Sends what waits at once, should the user know better than the app. */
function WaitingTag({ onResend, children }: { onResend: () => void; children: ReactNode }) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={`${t('等待网络')}, ${t('重试')}`}
      className="-my-2 min-h-11 min-w-11 items-end justify-end py-2"
      onPress={onResend}
    >
      {children}
    </Button>
  );
}

/** What stands beside a bubble: a failure to mend, or when the message was written and read. */
export function MsgTag({
  right = false,
  recalled,
  hasError,
  onErrorPress,
  hideBasicInfo,
  hideReadStatus,
}: MsgTagProps) {
  const { message, onResend, ...context } = useMessageContext();
  const facts = useReceiptFacts();
  const delivery = hideBasicInfo ? undefined : context.delivery;
  if (hasError) return <ResendButton onPress={onErrorPress} />;
  if (delivery === 'failed') return <ResendButton onPress={onResend} />;
  if (message.blockedWhenSent) return <BlockedBadge />;
  const tag = (
    <ReadReceiptTag
      {...facts}
      recalled={recalled}
      hideBasicInfo={hideBasicInfo}
      hideReadStatus={hideReadStatus ?? (recalled ? context : facts).hideReadStatus}
      sender={right ? 'user' : 'role'}
    />
  );
  if (delivery !== 'waiting' || !onResend) return tag;
  return <WaitingTag onResend={onResend}>{tag}</WaitingTag>;
}
