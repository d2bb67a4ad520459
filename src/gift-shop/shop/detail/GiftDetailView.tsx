import { ScrollView, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { useScrollPropsIfContentOverflows } from '@/ui/kit/overlay/useScrollPropsIfContentOverflows';
import { Price } from '../../shared/Price';
import type { GiftItem } from '../../catalogue/records';
import { GiftDetailActions, type GiftDetailActionsProps } from './GiftDetailActions';
import { GiftDetailImage } from './GiftDetailImage';

/** The first step of the sheet: shows a gift, with buttons to add it to the cart or to buy it. */
export function GiftDetailView({ item, ...actions }: GiftDetailActionsProps & { item: GiftItem }) {
  const scrollProps = useScrollPropsIfContentOverflows();
  return (
    <>
      <ScrollView {...scrollProps} className="w-full grow-0">
        <GiftDetailImage source={item.detailImage ?? item.image} />
        <View className="px-5 pt-1">
          <View className="flex-row items-center justify-between gap-3">
            <Price amount={item.price} size={32} />
            {item.sold ? (
              <ThemedText type="comment" className="shrink text-text/70">
                {item.sold}
              </ThemedText>
            ) : null}
          </View>
          <ThemedText type="subtitle" role="heading" className="mt-1.5">
            {item.name}
          </ThemedText>
          {item.description ? (
            <ThemedText className="mt-1.5 text-text/70" type="moment">
              {item.description}
            </ThemedText>
          ) : null}
        </View>
      </ScrollView>
      <GiftDetailActions {...actions} />
    </>
  );
}
