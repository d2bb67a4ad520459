import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { Button, EmptyState, ListFooter, ListPlaceholder, Navbar, RoleNotFound } from '@/ui/kit';
import { NoGiftsIllustration } from '@/ui/illustrations';
import { useTheme } from '@/ui/theme';
import { useShopViewTracking } from '../shared/useShopViewTracking';
import { getDayNumberInChat } from './getDayNumberInChat';
import { GiftCabinetCard, type GiftRecordWithDayNumber } from './GiftCabinetCard';
import { HighlightOverlay } from './HighlightOverlay';
import { useChatStartTime } from './useChatStartTime';
import { useGiftCabinet } from './useGiftCabinet';
import { useScrollToHighlightedCard } from './useScrollToHighlightedCard';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/cabinet/gift-cabinet-bg.png') as number,
  dark: require('../../../assets/economy/cabinet/gift-cabinet-bg-dark.png') as number,
};

type CabinetRouteParams = {
  contactId: string;
  /** The id of the gift's entry in the cabinet. The page scrolls to this gift and highlights it. */
  cabinetEntryId?: string;
};

/** The screen with the gifts that the user has given to a role (an AI character). */
export function GiftCabinetPage() {
  const { contactId = '', cabinetEntryId } = useRouteParams<CabinetRouteParams>();
  const { contact } = useContact(contactId);
  if (!contact) {
    return (
      <View className="flex-1 bg-background">
        <RoleNotFound />
      </View>
    );
  }
  // A link can open another role or gift while this screen is open. The key then resets the state,
  // so that the list scrolls to the new gift and highlights it.
  const key = `${contactId}/${cabinetEntryId}`;
  return <GiftCabinet key={key} contact={contact} targetEntryId={cabinetEntryId} />;
}

const trackVoiceCommentPlayedEvent = ({ id }: GiftRecordWithDayNumber) =>
  sensorTrack.click('play_message_click', { content_info: { id, type: 'GIFT_HISTORY' } });

interface GiftCabinetProps {
  contact: Contact;
  /** The id of the gift to highlight. */
  targetEntryId?: string;
}

function GiftCabinet({ contact, targetEntryId }: GiftCabinetProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { colorScheme } = useTheme();
  const cabinet = useGiftCabinet(contact, targetEntryId);
  const chatStart = useChatStartTime(contact.cid);
  // If the route contains the id of a gift, the list scrolls to this gift. `cardLayout` is only set
  // while the gift is highlighted.
  const { pageRef, listRef, cardRef, onCardLayout, cardLayout, finish } =
    useScrollToHighlightedCard();
  useShopViewTracking('/gift-shop/cabinet', contact);

  const gifts = cabinet.records.map((record) => ({
    ...record,
    daysKnown: getDayNumberInChat(record.giftedAt, chatStart),
  }));
  const targetGift = gifts.find(({ id }) => id === targetEntryId);

  return (
    <View ref={pageRef} className="flex-1 bg-[#FFEFF3] dark:bg-[#1F1A1C]">
      <Image
        source={BACKGROUND_IMAGES[colorScheme]}
        accessibilityLabel=""
        contentFit="fill"
        style={StyleSheet.absoluteFill}
      />
      <Navbar
        transparent
        title={contact.name ? t('{{name}}的礼物柜', { name: contact.name }) : t('礼物柜')}
      />
      {/* A `ScrollView` renders all cards, so the list can scroll to any of them. */}
      <ScrollView
        ref={listRef}
        className="flex-1"
        contentContainerClassName="grow pt-3"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      >
        {gifts.map((gift) => (
          <View
            key={gift.id}
            ref={gift === targetGift ? cardRef : undefined}
            onLayout={gift === targetGift ? onCardLayout : undefined}
          >
            <GiftCabinetCard item={gift} onPlayMessage={trackVoiceCommentPlayedEvent} />
          </View>
        ))}
        {gifts.length > 0 ? (
          <GiftListFooter
            isLoading={cabinet.isFetching}
            hasMore={cabinet.hasNextPage}
            onLoadMore={() => void cabinet.fetchNextPage()}
          />
        ) : (
          <ListPlaceholder
            isLoading={cabinet.isLoading}
            isError={cabinet.hasFailed}
            onRetry={() => void cabinet.refetch()}
            empty={<GiftCabinetEmptyState />}
          />
        )}
      </ScrollView>
      {targetGift && cardLayout ? (
        <HighlightOverlay targetLayout={cardLayout} onAnimationEnd={finish}>
          <GiftCabinetCard item={targetGift} isInHighlightOverlay />
        </HighlightOverlay>
      ) : null}
    </View>
  );
}

interface GiftListFooterProps {
  isLoading: boolean;
  hasMore: boolean;
  onLoadMore: () => void;
}

/** The end of the list. Shows a button if there are older gifts to load. */
function GiftListFooter({ isLoading, hasMore, onLoadMore }: GiftListFooterProps) {
  const { t } = useTranslation();
  return hasMore && !isLoading ? (
    <Button
      text={t('加载更多')}
      className="min-h-11 self-center px-6"
      textClassName="text-[14px] text-text/70"
      onPress={onLoadMore}
    />
  ) : (
    <ListFooter isLoading={isLoading} />
  );
}

function GiftCabinetEmptyState() {
  const { t } = useTranslation();
  return (
    <EmptyState
      pic={<NoGiftsIllustration />}
      title={t('礼物柜空空如也')}
      titleClassName="font-bold"
      description={t('快去礼物商店，为TA送出一份心意吧！')}
    />
  );
}
