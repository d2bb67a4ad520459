import { useCallback, useRef } from 'react';
import { View } from 'react-native';
import type { SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { cn } from '@/core/app';
import { CartItem, type CartItemProps } from './CartItem';
import type { CartRow } from './cartRows';

interface CartItemListProps extends Pick<CartItemProps, 'onQuantityChange' | 'onRemove'> {
  items: CartRow[];
  /** Class names for the view around each card. */
  itemClassName?: string;
  cartItemClassName?: string;
  className?: string;
}

/**
 * Lists the gifts in the cart. The user can swipe a card open to reveal a delete button. Only one
 * card is open at a time.
 */
export function CartItemList({
  items,
  itemClassName,
  cartItemClassName,
  className,
  ...handlers
}: CartItemListProps) {
  const swipeables = useRef(new Map<string, SwipeableMethods>());
  const openCardId = useRef<string>(undefined);

  const registerSwipeable = useCallback((id: string, swipeable: SwipeableMethods | null) => {
    if (swipeable) swipeables.current.set(id, swipeable);
    else swipeables.current.delete(id);
  }, []);
  const closeOpenCard = () => {
    const id = openCardId.current;
    openCardId.current = undefined;
    if (id) swipeables.current.get(id)?.close();
  };

  return (
    <View className={cn('w-full gap-2.5', className)}>
      {items.map((item) => (
        <View key={item.id} className={itemClassName}>
          <CartItem
            {...handlers}
            item={item}
            className={cartItemClassName}
            onRegisterSwipeable={registerSwipeable}
            onSwipeableOpen={(id) => {
              if (openCardId.current !== id) closeOpenCard();
              openCardId.current = id;
            }}
            onSwipeableClose={(id) => {
              if (openCardId.current === id) openCardId.current = undefined;
            }}
            onCloseAllSwipeables={() => {
              // A press on a card closes another open card. Do not close the pressed card itself
              // here, because browsers also report a press after the swipe that has opened the
              // card.
              if (openCardId.current !== item.id) closeOpenCard();
            }}
          />
        </View>
      ))}
    </View>
  );
}
