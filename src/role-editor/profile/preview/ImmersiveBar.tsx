import type { ReactNode } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { GlassBox } from '../card/GlassBox';
import { CARD_SPACING } from '../card/useCardHeights';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { ImmersiveProfileBarContent } from './ImmersiveProfileBarContent';

interface ImmersiveBarProps {
  profile: RoleProfileData;
  onPress?: () => void;
  onCreatorPress?: () => void;
  footer?: ReactNode;
  onLayout: (event: LayoutChangeEvent) => void;
}

/** The bar that replaces the card while the images fill the screen. */
export const ImmersiveBar = ({ footer, onLayout, ...content }: ImmersiveBarProps) => (
  <GlassBox radius={ROLE_PROFILE_CARD.immersiveBarRadius} className="p-px" onLayout={onLayout}>
    <ImmersiveProfileBarContent {...content} />
    {footer ? (
      <View style={{ paddingHorizontal: CARD_SPACING.side, paddingBottom: CARD_SPACING.bottom }}>
        {footer}
      </View>
    ) : null}
  </GlassBox>
);
