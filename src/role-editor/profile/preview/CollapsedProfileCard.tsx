import type { ReactNode } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { GlassBox } from '../card/GlassBox';
import { CARD_SPACING } from '../card/cardHeights';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import type { RoleProfileData } from '../roleProfile';
import { ImmersiveProfileBarContent } from './ImmersiveProfileBarContent';

interface CollapsedProfileCardProps {
  profile: RoleProfileData;
  onPress?: () => void;
  onCreatorPress?: () => void;
  footer?: ReactNode;
  onLayout: (event: LayoutChangeEvent) => void;
}

/**
 * The small bar that remains when the user closes the profile's card. The role's images then fill
 * the screen.
 */
export const CollapsedProfileCard = ({
  footer,
  onLayout,
  ...content
}: CollapsedProfileCardProps) => (
  <GlassBox radius={ROLE_PROFILE_CARD.immersiveBarRadius} className="p-px" onLayout={onLayout}>
    <ImmersiveProfileBarContent {...content} />
    {footer ? (
      <View style={{ paddingHorizontal: CARD_SPACING.side, paddingBottom: CARD_SPACING.bottom }}>
        {footer}
      </View>
    ) : null}
  </GlassBox>
);
