import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import { Navbar } from '@/ui/kit';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { GiftSearchResults } from './GiftSearchResults';
import { TransferSearchResults } from './TransferSearchResults';

/** A screen with all gifts in a chat (if the route's type is "gift"), or with all transfers. */
export function ChatSearchFilterPage() {
  const { t } = useTranslation();
  const { type } = useRouteParams<{ type: string }>();
  const context = useChatSearchContext();
  const isGift = type === 'gift';
  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t(isGift ? '按礼物查找' : '按转账查找')} />
      {isGift ? (
        <GiftSearchResults context={context} />
      ) : (
        <TransferSearchResults context={context} />
      )}
    </View>
  );
}
