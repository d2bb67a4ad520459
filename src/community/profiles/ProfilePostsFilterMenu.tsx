import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { TickIcon } from '@/ui/icons';
import { OverlayModal } from '@/ui/kit';
import { useBackdropPress } from '@/ui/kit/overlay/useBackdropPress';

/** The labels of the menu: posts in the current community, or in all communities. */
export const PROFILE_POSTS_FILTER_LABELS = { current: '目前社群动态', all: '所有社群动态' };
export type ProfilePostsFilter = keyof typeof PROFILE_POSTS_FILTER_LABELS;

/**
 * Position of the menu in the window, in points. `x` is the left edge of the app's content, which
 * is a centred column in wide windows. `y` is the top edge of the menu.
 */
export interface MenuPosition {
  x: number;
  y: number;
}

interface ProfilePostsFilterMenuProps {
  postsFilter: ProfilePostsFilter;
  position: MenuPosition;
  onChoose: (postsFilter: ProfilePostsFilter) => void;
  onClose: () => void;
}

/**
 * The menu in which the user chooses whether to see their posts in one community or in all
 * communities.
 */
export function ProfilePostsFilterMenu({
  postsFilter,
  position,
  onChoose,
  onClose,
}: ProfilePostsFilterMenuProps) {
  const { t } = useTranslation();
  const label = t(PROFILE_POSTS_FILTER_LABELS[postsFilter]);
  const pressBackdrop = useBackdropPress(onClose);
  return (
    <OverlayModal animationType="none" aria-label={label} onRequestClose={onClose}>
      <Pressable
        role="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className="absolute inset-0 cursor-default"
        onPress={pressBackdrop}
      />
      <View
        role="radiogroup"
        aria-label={label}
        className="absolute w-72 overflow-hidden rounded-2xl bg-surface dark:bg-surface-muted"
        style={{ left: position.x + 12, top: position.y, boxShadow: '0 8px 28px #00000029' }}
      >
        {(Object.keys(PROFILE_POSTS_FILTER_LABELS) as ProfilePostsFilter[]).map((choice) => (
          <Pressable
            key={choice}
            role="radio"
            aria-checked={choice === postsFilter}
            className="min-h-12 flex-row items-center gap-2 px-4 active:bg-text/5"
            onPress={() => {
              onChoose(choice);
              onClose();
            }}
          >
            <View className="w-5">{choice === postsFilter ? <TickIcon size={18} /> : null}</View>
            <Text className="shrink text-[15px] leading-5 text-text">
              {t(PROFILE_POSTS_FILTER_LABELS[choice])}
            </Text>
          </Pressable>
        ))}
      </View>
    </OverlayModal>
  );
}
