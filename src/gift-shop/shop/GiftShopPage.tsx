/*
 * Shows the gifts that the user can buy for one contact. The contact's id comes from the route and
 * selects the contact and the gift list. Pressing a card opens the gift in the details sheet,
 * while its add button puts one in the shared cart, which the cart button reads. The page must
 * stay mounted during the whole visit, because unmounting it empties the cart and ends the
 * analytics session.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, TouchableOpacity, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { GiftCabinetIcon } from '@/ui/icons';
import { LoadingState, RoleNotFound, useAppWidth } from '@/ui/kit';
import { addGiftToCart, clearGiftCart } from '../cart/addGiftToCart';
import { BalanceChip } from '../shared/BalanceChip';
import { GiftShopHeader, useGiftShopHeaderHeight } from '../shared/GiftShopHeader';
import { useShopViewTracking } from '../shared/useShopViewTracking';
import type { GiftItem } from '../catalogue/records';
import { useGiftList } from '../catalogue/useGiftList';
import { CartButton } from './CartButton';
import { GiftDetailSheet } from './detail/GiftDetailSheet';
import { GiftShopEmptyState } from './GiftShopEmptyState';
import { ProductCard } from './ProductCard';
import { useGiftDetailsSheet } from './useGiftDetailsSheet';
import { useShopNavigation } from './useShopNavigation';

const HIT_SLOP = 8;
const SIDE_PADDING = 16;
/**
 * Used between the columns and between the rows. The card width below depends on it too.
 */
const GIFT_GRID_GAP = 12;
/** The space below the last gifts, so that the user can scroll them away from the cart button. */
const SPACE_FOR_CART_BUTTON = 100;

export function GiftShopPage() {
  const { t } = useTranslation();
  const { contactId } = useRouteParams<{ contactId?: string }>();
  // Hooks cannot be skipped, so a missing id is looked up as an empty string.
  const { contact } = useContact(contactId ?? '');
  const { gifts, isLoading, refetch } = useGiftList(contactId);
  // Call this hook once for all buttons, so that two quick presses cannot open two screens.
  const { goToCart, goToCabinet, goToWallet } = useShopNavigation(contactId);
  const sheet = useGiftDetailsSheet();
  useShopViewTracking('/gift-shop', contact);
  // Clear the cart and the analytics session when the user leaves the shop. Opening the cart's
  // screen does not clear them, because this page stays mounted.
  useEffect(
    () => () => {
      // The empty dependency list below makes this cleanup run only on unmount. With a dependency,
      // each change of it would empty the cart during the visit.
      clearGiftCart();
      sensorTrack.clearPageInfo();
      sensorTrack.clearSessionId();
    },
    [],
  );

  // Handles a press on a card. The click is reported before the sheet opens, so it comes before
  // anything the sheet reports.
  const openGift = (gift: GiftItem) => {
    sensorTrack.click('item_click', { content_info: { id: gift.id, type: 'GIFT' } });
    sheet.open(gift);
  };
  const renderGifts = () => {
    // Check for loading first. Otherwise the empty state, with its retry button, would appear
    // before the first response.
    if (isLoading) return <LoadingState />;
    // Keep showing the gifts if a later refetch fails, for example after a purchase.
    if (gifts.length > 0) return <GiftGrid gifts={gifts} onPressGift={openGift} />;
    // Reached without gifts, whether the request failed or the list was empty.
    return <GiftShopEmptyState onReload={() => void refetch()} />;
  };

  // Return only after all hooks, so that their order stays the same if the contact appears or
  // disappears while the page is open.
  if (!contact) {
    return (
      <View className="flex-1 bg-background">
        <RoleNotFound />
      </View>
    );
  }
  // The cart button comes after the list, so that it lies on top of the gifts.
  return (
    <View className="flex-1 bg-background">
      <GiftShopHeader
        title={t('礼物商店')}
        right={
          <ShopHeaderButtons
            onPressWallet={goToWallet}
            onPressCabinet={() => goToCabinet(() => sensorTrack.click('view_gift_history_click'))}
          />
        }
      />
      {renderGifts()}
      <CartButton onPress={goToCart} />
      <GiftDetailSheet
        show={sheet.isOpen}
        item={sheet.gift}
        contactId={contactId}
        contactName={contact.name}
        onClose={sheet.handleCloseSheet}
      />
    </View>
  );
}

interface GiftGridProps {
  gifts: GiftItem[];
  onPressGift: (gift: GiftItem) => void;
}

/** The gifts in two columns. The list scrolls under the header. */
function GiftGrid({ gifts, onPressGift }: GiftGridProps) {
  // The list begins at the top of the screen, behind the header. This padding puts the first row
  // 14 pixels below the header, and scrolls away with the gifts.
  const paddingTop = useGiftShopHeaderHeight() + 14;
  // What remains after both side paddings and the gap is shared by two cards. At a width of 393,
  // each card gets (393 - 32 - 12) / 2 = 174.5.
  const cardWidth = (useAppWidth() - 2 * SIDE_PADDING - GIFT_GRID_GAP) / 2;
  return (
    <FlatList
      data={gifts}
      numColumns={2}
      keyExtractor={({ id }) => id}
      renderItem={({ item: gift }) => (
        <ProductCard
          gift={gift}
          width={cardWidth}
          onPress={() => onPressGift(gift)}
          onAdd={() => addGiftToCart(gift.id, 1, { weeklyLimit: gift.weeklyLimit })}
        />
      )}
      className="flex-1"
      columnWrapperStyle={{ gap: GIFT_GRID_GAP }}
      contentContainerStyle={{
        gap: GIFT_GRID_GAP,
        paddingTop,
        paddingHorizontal: SIDE_PADDING,
        paddingBottom: SPACE_FOR_CART_BUTTON,
      }}
    />
  );
}

interface ShopHeaderButtonsProps {
  onPressWallet: () => void;
  onPressCabinet: () => void;
}

/**
 * Returns a fragment, not a view, so that both buttons are direct children of the header's row and
 * get its gap.
 */
function ShopHeaderButtons({ onPressWallet, onPressCabinet }: ShopHeaderButtonsProps) {
  const { t } = useTranslation();
  return (
    <>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('Pirra钱包')}
        hitSlop={HIT_SLOP}
        className="touch-target"
        onPress={onPressWallet}
      >
        <BalanceChip />
      </TouchableOpacity>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('礼物柜')}
        hitSlop={HIT_SLOP}
        className="touch-target"
        onPress={onPressCabinet}
      >
        <GiftCabinetIcon />
      </TouchableOpacity>
    </>
  );
}
