import { Image } from 'expo-image';
import { Text, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import { getGiftImageAsset, getLocalizedGiftName } from '@/ui/gifts';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import type { ChatGiftRecord } from '../content/giftRecords';
import type { ChatParticipant } from '../data/useChatParticipants';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';
import {
  GiftOrTransferNote,
  GiftOrTransferRow,
  type SelectableRowProps,
} from './GiftOrTransferRow';

const IMAGE_STYLE = { width: 40, height: 40 };

interface GiftResultRowProps extends SelectableRowProps {
  record: ChatGiftRecord;
  sender: ChatParticipant;
  receiver: ChatParticipant;
}

export function GiftResultRow({ record, sender, receiver, ...row }: GiftResultRowProps) {
  const { giftBackground } = useSearchScreenColors();
  const knownNames = useAtomValue(giftCodeToNameAtom);
  const { productCode, name, message } = record.action;
  const untranslatedName = knownNames[productCode] || name || productCode;
  const title = <GiftTitle senderName={sender.name} receiverName={receiver.name} />;
  return (
    <GiftOrTransferRow {...row} giver={sender} title={title} time={record.message.createdAt}>
      <View
        className="h-12 w-12 items-center justify-center rounded-[14px]"
        style={{ backgroundColor: giftBackground }}
      >
        <View className="absolute h-[38px] w-[38px] rounded-full bg-white/60 dark:bg-white/10" />
        <Image
          source={getGiftImageAsset(productCode, 'search')}
          accessibilityLabel=""
          contentFit="contain"
          style={IMAGE_STYLE}
        />
      </View>
      <View className="min-w-0 flex-1">
        <ThemedText
          type="moment"
          numberOfLines={1}
          style={{ lineHeight: scaleFontSizeInBrowsers(20) }}
        >
          {getLocalizedGiftName(productCode, untranslatedName)}
        </ThemedText>
        <GiftOrTransferNote text={message} />
      </View>
    </GiftOrTransferRow>
  );
}

const SENDER_PLACEHOLDER = '%sender%';
const RECEIVER_PLACEHOLDER = '%receiver%';

/**
 * A sentence such as "Robin sent a gift to Noa", in which all words except the names are muted.
 * Placeholders mark the names, whose position depends on the language.
 */
function GiftTitle({ senderName, receiverName }: { senderName: string; receiverName: string }) {
  const { t } = useTranslation();
  const sentence = t('{{sender}} 送给 {{receiver}}', {
    sender: SENDER_PLACEHOLDER,
    receiver: RECEIVER_PLACEHOLDER,
  });
  // The pattern has a capturing group, so `split` also returns the placeholders.
  const parts = sentence.split(new RegExp(`(${SENDER_PLACEHOLDER}|${RECEIVER_PLACEHOLDER})`));
  return (
    <Text>
      {parts.map((part, index) => {
        if (part === SENDER_PLACEHOLDER) return senderName;
        if (part === RECEIVER_PLACEHOLDER) return receiverName;
        return (
          <Text key={index} className="font-normal text-text/70">
            {part}
          </Text>
        );
      })}
    </Text>
  );
}
