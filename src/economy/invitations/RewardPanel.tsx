import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A card for one of the ways to get free Pirra (the app's currency). */
export const RewardPanel = ({ children }: { children: ReactNode }) => (
  <View
    className="rounded-[26px] bg-surface px-[18px] pb-[18px] pt-4"
    style={{ boxShadow: '0 2px 14px #B4506E14' }}
  >
    {children}
  </View>
);
