import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { formatTime } from '@/core/i18n/formatTime';
import { useProfile } from '@/core/profile';
import { isCurrentUserId } from '@/core/profile/storedIds';
import { useRouteParams } from '@/core/routes';
import type { Contact, TransferMessageContent } from '@/model';
import { useContact } from '@/roles/contacts';
import { TransferDetailSvg } from '@/ui/icons';
import { LoadingState, Navbar, PageTopGradient, ThemedText } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { TransferDecisionButtons } from './TransferDecisionButtons';
import { TransferDetailRow } from './TransferDetailRow';
import { useTransferMessage } from './useTransferMessage';

function useTrackTransferPageView(
  contact: Contact | undefined,
  amount: number | undefined,
  isSender: boolean,
) {
  const { id, name } = contact ?? {};
  useFocusEffect(
    useCallback(() => {
      if (!id || !name || amount === undefined) return undefined;
      sensorTrack.setPathname('/transfer/detail');
      sensorTrack.updatePageInfo({ id, title: name, type: 'ROLE' });
      sensorTrack.pageView({
        content_info: { source: isSender ? 'user' : 'role' },
        content_add_info: { content: String(amount), type: 'TRANSFER' },
      });
      return () => sensorTrack.clearPageInfo();
    }, [id, name, amount, isSender]),
  );
}

/** Shows a money transfer, which the receiver can accept or return. */
export function TransferDetail() {
  const { t } = useTranslation();
  const { contactId, messageId } = useRouteParams<{ contactId: string; messageId: string }>();
  const { contact } = useContact(contactId ?? '');
  const { id, uid2 } = useProfile().profile;
  const { message, transfer, isLoading } = useTransferMessage(messageId);
  const isSender = isCurrentUserId(transfer?.transferRoleId, id, uid2);
  const isReceiver = isCurrentUserId(transfer?.receiverRoleId, id, uid2);
  useTrackTransferPageView(contact, transfer?.amount, isSender);

  const getTitle = ({ status }: TransferMessageContent): string => {
    // This screen can also show a transfer that was already accepted or returned, for example after
    // a press on the "Forward" button of a browser.
    if (status === 'received') return t(isReceiver ? '已收款' : '已被接收');
    if (status === 'rejected') return t(isReceiver ? '已退还' : '已被退还');
    return isSender ? t('待{{name}}收款', { name: contact?.name || t('对方') }) : t('待你收款');
  };

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar transparent />
      {transfer ? (
        <>
          <ScrollView className="flex-1" contentContainerClassName="items-center px-6 pb-8 pt-10">
            <TransferDetailSvg />
            <ThemedText role="heading" type="lg" className="mt-5 text-center">
              {getTitle(transfer)}
            </ThemedText>
            <FittedText
              className="mt-2 text-text [font-size:48px] [line-height:60px]"
              style={{ fontFamily: 'Quicksand' }}
            >
              {(transfer.amount / 100).toFixed(2)}
            </FittedText>
            <View className="mt-8 w-full gap-4 border-t border-text/10 pt-6">
              {transfer.note ? (
                <TransferDetailRow label={t('转账说明')} value={transfer.note} />
              ) : null}
              <TransferDetailRow
                label={t('转账时间')}
                value={
                  transfer.transferTime
                    ? formatTime(transfer.transferTime, t('YYYY年M月D日 HH:mm:ss'))
                    : '--'
                }
              />
            </View>
          </ScrollView>
          {isReceiver && transfer.status === 'pending' && contact && message ? (
            <TransferDecisionButtons contact={contact} message={message} transfer={transfer} />
          ) : null}
        </>
      ) : isLoading ? (
        <LoadingState />
      ) : (
        <View className="flex-1 items-center justify-center px-6 pb-20">
          <ThemedText className="text-center text-text/70">{t('转账信息不存在')}</ThemedText>
        </View>
      )}
    </View>
  );
}
