import { Image } from 'expo-image';
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useRouteParams } from '@/core/routes';
import { ListPlaceholder } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { CreatorProfileCard } from './card/CreatorProfileCard';
import { CreatorHomeHeader } from './CreatorHomeHeader';
import { CreatorRoleList } from './roles/CreatorRoleList';
import { NoRoles } from './roles/NoRoles';
import { useHeaderFade } from './useHeaderFade';
import { useHomeContent } from './useHomeContent';
import { useHomeTracking } from './useHomeTracking';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/images/creators/creator-bg-light.png') as number,
  dark: require('../../../assets/images/creators/creator-bg-dark.png') as number,
};

const openCreatorHomeEditor = () => router.push('/more/creator-home-edit');

/** The page with a creator's profile and roles. Creators can also edit their own profile here. */
export function CreatorHomeScreen() {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const home = useHomeContent(useRouteParams<{ creatorId: string; creatorName: string }>());
  const { creatorId, isOwner, avatar, name, bio, isBioKnown, roles, reload } = home;
  useHomeTracking(creatorId, home.title);
  // Load the creator's roles again when the screen gets the focus, because the roles may have been
  // changed or reviewed in the meantime.
  useFocusEffect(
    useCallback(() => {
      if (isOwner) reload();
    }, [isOwner, reload]),
  );

  const { topBgStyle, stickyAvatarStyle, setScrollOffset, measureHeader } = useHeaderFade();
  const hasList = !home.isLoading && !home.isFailed;
  useEffect(() => {
    if (!hasList) setScrollOffset(0);
  }, [hasList, setScrollOffset]);

  const card = useMemo(
    () => (
      <CreatorProfileCard
        avatar={avatar}
        name={name}
        bio={bio}
        // Until the bio is loaded, do not invite the creator to write a bio.
        isOwner={isOwner && isBioKnown}
        onPressEmptyName={openCreatorHomeEditor}
        onPressEmptyBio={openCreatorHomeEditor}
        emptyBioText={isBioKnown ? undefined : ' '}
      />
    ),
    [avatar, name, bio, isOwner, isBioKnown],
  );
  const count = roles.list.length;
  const listHeader = useMemo(
    () => (
      <View className="pb-3">
        <View onLayout={measureHeader}>{card}</View>
        {count > 0 ? (
          <Text role="heading" className="mt-6 px-5 text-[18px] font-bold leading-[26px] text-text">
            {t('角色', { count })}
          </Text>
        ) : null}
      </View>
    ),
    [card, count, measureHeader, t],
  );
  const emptyView = useMemo(() => <NoRoles isOwner={isOwner} />, [isOwner]);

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
        avatar={avatar}
        name={name}
        avatarStyle={stickyAvatarStyle}
        onEdit={isOwner ? openCreatorHomeEditor : undefined}
      />
      {hasList ? (
        <CreatorRoleList
          roles={roles.list}
          creatorId={creatorId}
          creatorName={name}
          showReviewStatus={isOwner}
          hasNextPage={roles.hasNextPage}
          isFetchingNextPage={roles.isFetchingNextPage}
          onEndReached={() => {
            if (roles.hasNextPage && !roles.isFetching)
              void roles.fetchNextPage({ cancelRefetch: false });
          }}
          onScroll={setScrollOffset}
          ListHeaderComponent={listHeader}
          ListEmptyComponent={emptyView}
        />
      ) : (
        <ScrollView contentContainerClassName="grow pb-8">
          {card}
          <ListPlaceholder isError={home.isFailed} isLoading={home.isLoading} onRetry={reload} />
        </ScrollView>
      )}
    </View>
  );
}
