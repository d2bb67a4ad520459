import { Image } from 'expo-image';
import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View, type ViewProps } from 'react-native';
import Animated from 'react-native-reanimated';
import { useRouteParams } from '@/core/routes';
import { ListPlaceholder } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { CreatorProfileCard, type CreatorProfileCardProps } from './card/CreatorProfileCard';
import { CreatorHomeHeader } from './CreatorHomeHeader';
import { CreatorRoleList } from './roles/CreatorRoleList';
import { NoRoles } from './roles/NoRoles';
import { useHeaderFade } from './useHeaderFade';
import { useCreatorHomeContent } from './useCreatorHomeContent';
import { useCreatorHomeTracking } from './useCreatorHomeTracking';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/images/creators/creator-bg-light.png') as number,
  dark: require('../../../assets/images/creators/creator-bg-dark.png') as number,
};

const openCreatorHomeEditor = () => router.push('/more/creator-home-edit');

/** The page with a creator's profile and roles. Creators can also edit their own profile here. */
export function CreatorHomeScreen() {
  const { colorScheme } = useTheme();
  const params = useRouteParams<{ creatorId: string; creatorName: string }>();
  const { creatorId, isOwner, title, profile, roles, isLoading, isFailed, reload } =
    useCreatorHomeContent(params);
  useCreatorHomeTracking(creatorId, title);
  // Load the user's own page again when the screen gets the focus, because the roles may have been
  // changed or reviewed in the meantime.
  const isFocused = useIsFocused();
  const reloadOwnHome = useEffectEvent(reload);
  useEffect(() => {
    if (isFocused && isOwner) reloadOwnHome();
  }, [isFocused, isOwner]);

  const hasScrollableList = !isLoading && !isFailed;
  const { topBgStyle, stickyAvatarStyle, setScrollOffset, measureHeader } =
    useHeaderFade(hasScrollableList);

  const card: CreatorProfileCardProps = {
    ...profile,
    isOwner,
    onPressEmptyName: openCreatorHomeEditor,
    onPressEmptyBio: openCreatorHomeEditor,
  };

  return (
    <View className="flex-1 bg-background">
      <Animated.View pointerEvents="none" className="absolute inset-x-0 top-0" style={topBgStyle}>
        <Image
          source={BACKGROUND_IMAGES[colorScheme]}
          accessibilityLabel=""
          contentFit="cover"
          contentPosition="top"
          style={{ height: 234 }}
        />
      </Animated.View>
      <CreatorHomeHeader
        avatar={profile.avatar}
        name={profile.name}
        avatarStyle={stickyAvatarStyle}
        onEdit={isOwner ? openCreatorHomeEditor : undefined}
      />
      {hasScrollableList ? (
        <CreatorRoleList
          roles={roles.list}
          creatorId={creatorId}
          creatorName={profile.name}
          showReviewStatus={isOwner}
          hasNextPage={roles.hasNextPage}
          isFetchingNextPage={roles.isFetchingNextPage}
          onEndReached={() => {
            // While the roles are being refetched, do nothing. `CreatorRoleList` calls this
            // function again as soon as the user continues to scroll.
            if (!roles.isFetching) void roles.fetchNextPage({ cancelRefetch: false });
          }}
          onScroll={setScrollOffset}
          ListHeaderComponent={
            <CreatorHomeListHeader
              card={card}
              roleCount={roles.list.length}
              onLayout={measureHeader}
            />
          }
          ListEmptyComponent={<NoRoles isOwner={isOwner} />}
        />
      ) : (
        <ScrollView contentContainerClassName="grow pb-8">
          <CreatorProfileCard {...card} />
          <ListPlaceholder isError={isFailed} isLoading={isLoading} onRetry={reload} />
        </ScrollView>
      )}
    </View>
  );
}

interface CreatorHomeListHeaderProps {
  card: CreatorProfileCardProps;
  roleCount: number;
  onLayout: ViewProps['onLayout'];
}

/**
 * The part of the page above the list of roles: the creator's card and, if there are roles, the
 * heading of the list.
 */
function CreatorHomeListHeader({ card, roleCount, onLayout }: CreatorHomeListHeaderProps) {
  const { t } = useTranslation();
  return (
    <View className="pb-3">
      <View onLayout={onLayout}>
        <CreatorProfileCard {...card} />
      </View>
      {roleCount > 0 ? (
        <Text role="heading" className="mt-6 px-5 text-[18px] font-bold leading-[26px] text-text">
          {t('角色', { count: roleCount })}
        </Text>
      ) : null}
    </View>
  );
}
