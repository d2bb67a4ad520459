/*
 * Shows a role's images in a full-screen carousel, with either a card of texts or a small bar over
 * their lower edge. Measured sizes drive the layout: the page, the bar and the card report theirs,
 * `getCardSnapHeights` turns them into snap heights, and `useProfileCardMotion` moves the card
 * between those. `isImmersive` then decides whether touches reach the images or the card. A
 * profile without texts and tags skips the card and keeps the bar.
 */
import { useIsFocused } from 'expo-router';
import { useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StatusBar, StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { resolveBackgrounds } from '@/roles/contacts';
import { OverlayGradient } from '@/ui/kit';
import { hasProfileBody, hasProfileTags } from './card/profileTexts';
import RoleProfileCard from './card/RoleProfileCard';
import { ROLE_PROFILE_CARD } from './cardGeometry';
import { PageDots } from './carousel/PageDots';
import { RoleCarousel } from './carousel/RoleCarousel';
import { useCarousel } from './carousel/useCarousel';
import { getCardSnapHeights } from './preview/cardSizes';
import { makeSwipeUpPan } from './preview/gestures';
import { CollapsedProfileCard } from './preview/CollapsedProfileCard';
import { CrossfadeLayer } from './preview/CrossfadeLayer';
import { getAccessiblePressProps } from './preview/getAccessiblePressProps';
import { RoleProfileHeader } from './preview/RoleProfileHeader';
import { usePreviewSizes } from './preview/usePreviewSizes';
import { useProfileCardMotion } from './preview/useProfileCardMotion';
import { useMeasuredCardHeights } from './preview/useMeasuredCardHeights';
import type { RoleProfileData } from './roleProfile';

export interface RoleProfilePreviewProps {
  backgrounds?: string[];
  /** The image to show if `backgrounds` is empty. */
  backgroundUri?: string;
  profile: RoleProfileData;
  onClose: () => void;
  headerRight?: ReactNode;
  onCreatorPress?: () => void;
  /** Shown at the end of the card, such as a button. */
  footer?: ReactNode;
}

/** A role's profile in full screen: its images, and a card with its texts. */
export function RoleProfilePreview({
  backgrounds,
  backgroundUri,
  profile,
  onClose,
  headerRight,
  onCreatorPress,
  footer,
}: RoleProfilePreviewProps) {
  const { t } = useTranslation();
  // React Native merges the props of all mounted `StatusBar` components, so this screen renders
  // its own only while focused. Otherwise its light style could still apply under a screen that
  // covers this one.
  const isFocused = useIsFocused();
  const sizes = usePreviewSizes();
  const { page, bottomInset } = sizes;
  // Memoized so that the list keeps its identity while both props stay the same. A caller that
  // passes a new `backgrounds` array in each render gets a new list each time.
  const images = useMemo(
    () => resolveBackgrounds({ backgrounds, background: backgroundUri }),
    [backgrounds, backgroundUri],
  );
  // With one image or none, there are no page dots and the carousel cannot be swiped.
  const hasMultipleImages = images.length > 1;
  const carousel = useCarousel(images, page.width);

  // Kept apart from the tags, because a profile with tags but no texts still gets a card:
  // `hasBody` is false there, and so is `isBarOnly`.
  const hasBody = hasProfileBody(profile);
  // If the profile has neither texts nor tags, show no card, only the bar with the name.
  const isBarOnly = !hasBody && !hasProfileTags(profile);
  // While `heights` is missing, the card is mounted with opacity 0 and takes no touches, so that
  // it can be laid out and measured before the user sees it.
  const { heights, report } = useMeasuredCardHeights();
  // `maxCardHeight` limits the card itself, so it is split off from the values that the motion
  // receives. The rest also holds `canExpand`, which the card gets as `expandable`.
  const { maxCardHeight, ...cardSnapHeights } = getCardSnapHeights({
    ...sizes,
    heights,
    hasBody,
  });
  const motion = useProfileCardMotion({
    snapHeights: { bar: sizes.barHeight, ...cardSnapHeights },
    showFirstImage: carousel.showFirst,
  });
  const { enterDetail } = motion;
  /**
   * Whether the small bar is shown instead of the card, so that the user can swipe through the
   * images. Always true for a profile without a card.
   */
  const isImmersive = isBarOnly || motion.isImmersive;
  // Swiping up opens the card, so the gesture is enabled only while the bar stands in for one. It
  // is off when the card is already open, and when the profile has no card to open.
  const swipeUpGesture = makeSwipeUpPan(enterDetail).enabled(isImmersive && !isBarOnly);

  // Used in one of two places: alone at the bottom, or as a layer over the card. In a profile with
  // a card, pressing the bar opens the card, and the bar gets no footer because the card renders
  // it. In a profile without one, the bar has no press handler and carries the footer itself, so
  // the footer appears exactly once.
  const bar = (
    <CollapsedProfileCard
      profile={profile}
      onPress={isBarOnly ? undefined : enterDetail}
      onCreatorPress={onCreatorPress}
      footer={isBarOnly ? footer : undefined}
      onLayout={sizes.measureBar}
    />
  );
  // Beside a card, the dots share `motion.barStyle` with the bar, so both change together. Without
  // a card, they stay above the bar unanimated.
  const pageDots = hasMultipleImages ? (
    <PageDots count={images.length} activeIndex={carousel.activeIndex} />
  ) : null;

  // The order of the siblings matters, because later ones lie over earlier ones. While the card is
  // open, a pressable area covers the carousel, so a press on the images leads to the immersive
  // state. It is removed in that state, so that the carousel receives swipes again. The container
  // at the bottom is `box-none`, which lets touches beside the card reach what lies behind.
  return (
    <GestureHandlerRootView style={styles.root} onLayout={sizes.measurePage}>
      <View className="flex-1">
        <RoleProfileHeader onClose={onClose} right={headerRight} />
        <RoleCarousel
          images={images}
          width={page.width}
          height={page.height}
          swipeUpGesture={swipeUpGesture}
          carousel={carousel}
          canSwipe={isImmersive && hasMultipleImages}
        />
        {isFocused ? <StatusBar barStyle="light-content" /> : null}
        <OverlayGradient
          colors={['rgba(0, 0, 0, 0.28)', 'rgba(0, 0, 0, 0)']}
          style={styles.shade}
        />
        {isBarOnly ? null : (
          <Animated.View pointerEvents="none" style={[styles.dim, motion.cardStyle]} />
        )}
        {isImmersive ? null : (
          <GestureDetector gesture={motion.backgroundGesture}>
            <View
              accessible
              role="button"
              aria-label={t('查看图片')}
              style={StyleSheet.absoluteFill}
              {...getAccessiblePressProps(motion.enterImmersive)}
            />
          </GestureDetector>
        )}
        {/* Without images, the carousel has no gestures, so detect the swipe here. */}
        {isImmersive && !isBarOnly && images.length === 0 ? (
          <GestureDetector gesture={swipeUpGesture}>
            <View style={StyleSheet.absoluteFill} />
          </GestureDetector>
        ) : null}

        <View
          pointerEvents="box-none"
          className="absolute inset-x-2 bottom-0"
          style={{ paddingBottom: bottomInset }}
        >
          {isBarOnly ? (
            <>
              <View className="pb-4">{pageDots}</View>
              {bar}
            </>
          ) : (
            <>
              <Animated.View pointerEvents="none" className="pb-4" style={motion.barStyle}>
                {pageDots}
              </Animated.View>
              <GestureDetector gesture={motion.cardDrag}>
                <Animated.View
                  pointerEvents={heights ? 'box-none' : 'none'}
                  className="overflow-hidden"
                  style={[motion.heightStyle, { opacity: heights ? 1 : 0 }]}
                >
                  <CrossfadeLayer isActive={!isImmersive} style={[styles.fill, motion.cardStyle]}>
                    <RoleProfileCard
                      profile={profile}
                      maxHeight={maxCardHeight}
                      expandable={cardSnapHeights.canExpand}
                      expanded={motion.showsWholeText}
                      bodyScrollEnabled={motion.canScrollBody}
                      onHeightChange={report}
                      onCreatorPress={onCreatorPress}
                      onExpandedChange={motion.changeExpanded}
                      footer={footer}
                    />
                  </CrossfadeLayer>
                  <CrossfadeLayer isActive={isImmersive} style={[styles.top, motion.barStyle]}>
                    {bar}
                  </CrossfadeLayer>
                </Animated.View>
              </GestureDetector>
            </>
          )}
        </View>
      </View>
    </GestureHandlerRootView>
  );
}

/**
 * `fill` stretches the card to the animated height, while `top` takes the bar out of the layout
 * and pins it to the upper edge of the same box, so the two can crossfade in place.
 */
const styles = StyleSheet.create({
  root: { flex: 1, backgroundColor: '#000000' },
  fill: { flex: 1 },
  top: { position: 'absolute', top: 0, left: 0, right: 0 },
  /** Darkens the top of the images, so that the white status bar is readable. */
  shade: { position: 'absolute', top: 0, left: 0, right: 0, height: 104 },
  dim: {
    ...StyleSheet.absoluteFill,
    backgroundColor: `rgba(0, 0, 0, ${ROLE_PROFILE_CARD.backgroundDim})`,
  },
});
