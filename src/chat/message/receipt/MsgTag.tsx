import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Button } from '@/ui/kit';
import { useMessageContext } from '../MessageContext';
import { ReadReceiptTag } from './readReceipts';
import { ResendButton } from './ResendButton';
import { useReadReceiptLabelProps } from './useReadReceiptLabelProps';

interface MsgTagProps {
  /** Whether the bubble is on the right, where the user's messages are. */
  right?: boolean;
  recalled?: boolean;
  /**
   * Whether the message's image or recording has caused an error, for example during the upload. If
   * the message itself could not be sent, `delivery` in `MessageContext` is `failed` instead.
   */
  hasError?: boolean;
  onErrorPress?: () => void;
  /** Whether to hide the time, the read receipt and the delivery state. Errors stay visible. */
  hideBasicInfo?: boolean;
  hideReadStatus?: boolean;
}

/** A badge on messages that were not delivered because the role had blocked the user. */
function UndeliveredBadge() {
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

/**
 * Turns the "sending" label of a waiting message into a button. A press tries to send the message
 * immediately.
 */
function ResendNowButton({ onResend, children }: { onResend: () => void; children: ReactNode }) {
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

/** The element next to a bubble: an error with a retry button, or the time and the read receipt. */
export function MsgTag({
  right = false,
  recalled,
  hasError,
  onErrorPress,
  hideBasicInfo,
  hideReadStatus,
}: MsgTagProps) {
  const { message, onResend, ...context } = useMessageContext();
  const receiptTagProps = useReadReceiptLabelProps();
  const delivery = hideBasicInfo ? undefined : context.delivery;
  // For a recalled message, do not use `receiptTagProps`. If the role was deleted,
  // `receiptTagProps` hides the status, but the user must still see that the message was recalled.
  const isStatusHidden = recalled ? context.hideReadStatus : receiptTagProps.hideReadStatus;
  if (hasError) return <ResendButton onPress={onErrorPress} />;
  if (delivery === 'failed') return <ResendButton onPress={onResend} />;
  if (message.blockedWhenSent) return <UndeliveredBadge />;
  const tag = (
    <ReadReceiptTag
      {...receiptTagProps}
      recalled={recalled}
      hideBasicInfo={hideBasicInfo}
      hideReadStatus={hideReadStatus ?? isStatusHidden}
      sender={right ? 'user' : 'role'}
    />
  );
  if (delivery !== 'waiting' || !onResend) return tag;
  return <ResendNowButton onResend={onResend}>{tag}</ResendNowButton>;
}
