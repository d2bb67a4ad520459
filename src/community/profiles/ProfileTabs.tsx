import { useRef, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Arrow } from '@/ui/icons';
import { measureViewOnScreen } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import {
  PROFILE_POSTS_FILTER_LABELS,
  ProfilePostsFilterMenu,
  type MenuPosition,
  type ProfilePostsFilter,
} from './ProfilePostsFilterMenu';

/**
 * The tabs of the user's profile. These values are also sent to analytics, so do not rename them.
 */
export type ProfileTab = 'post' | 'favorite';

interface ProfileTabsProps {
  tab: ProfileTab;
  postsFilter: ProfilePostsFilter;
  onTabChange: (tab: ProfileTab) => void;
  onPostsFilterChange: (postsFilter: ProfilePostsFilter) => void;
}

interface ProfileTabButtonProps {
  label: string;
  isSelected: boolean;
  /** For screen readers. Undefined if pressing the tab does not open a menu. */
  isMenuOpen?: boolean;
  onPress: () => void;
  /** Shown beside the label. */
  children?: ReactNode;
}

const ProfileTabButton = ({
  label,
  isSelected,
  isMenuOpen,
  onPress,
  children,
}: ProfileTabButtonProps) => (
  <Pressable
    role="tab"
    aria-selected={isSelected}
    aria-expanded={isMenuOpen}
    className={cn(
      'min-h-12 flex-1 flex-row items-center justify-center gap-1 px-2',
      isSelected ? 'border-b-2 border-text' : 'border-b border-text/10',
    )}
    onPress={onPress}
  >
    <Text
      numberOfLines={1}
      className={cn(
        'shrink text-[15px] leading-5',
        isSelected ? 'font-medium text-text' : 'text-text/70',
      )}
    >
      {label}
    </Text>
    {children}
  </Pressable>
);

/**
 * The tabs for the user's own posts and the favourites. Pressing the first tab again opens a menu
 * to choose whether the posts of all communities are shown.
 */
export function ProfileTabs({
  tab,
  postsFilter,
  onTabChange,
  onPostsFilterChange,
}: ProfileTabsProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const row = useRef<View>(null);
  const [menuPosition, setMenuPosition] = useState<MenuPosition>();
  const isPostsTab = tab === 'post';

  function handlePostsPress(): void {
    if (!isPostsTab) onTabChange('post');
    else if (row.current) {
      measureViewOnScreen(row.current, ({ x, y, height }) => setMenuPosition({ x, y: y + height }));
    }
  }

  return (
    <View ref={row} collapsable={false} role="tablist" className="flex-row">
      <ProfileTabButton
        label={t(PROFILE_POSTS_FILTER_LABELS[postsFilter])}
        isSelected={isPostsTab}
        isMenuOpen={isPostsTab ? menuPosition !== undefined : undefined}
        onPress={handlePostsPress}
      >
        <Arrow rotation={90} color={rgbToHex(isPostsTab ? colors.text : colors.textMuted)} />
      </ProfileTabButton>
      <ProfileTabButton
        label={t('收藏')}
        isSelected={!isPostsTab}
        onPress={() => onTabChange('favorite')}
      />
      {menuPosition ? (
        <ProfilePostsFilterMenu
          postsFilter={postsFilter}
          position={menuPosition}
          onChoose={onPostsFilterChange}
          onClose={() => setMenuPosition(undefined)}
        />
      ) : null}
    </View>
  );
}
