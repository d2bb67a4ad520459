import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { MomentItem } from '@/model';
import { MoreIcon } from '@/ui/icons';
import { Avatar, Button } from '@/ui/kit';
import { useMomentUserLookup } from './useMomentUserLookup';
import { useTimeAgo } from './useTimeAgo';

interface MomentAuthorRowProps {
  moment: MomentItem;
  /**
   * Whether the avatar ignores presses. True on the author's own feed, because a press would only
   * open that feed again.
   */
  isAvatarDisabled?: boolean;
  onShowOptions?: () => void;
}

/**
 * The author and the time of a moment, with a button for its options. The avatar opens the author's
 * feed.
 */
export function MomentAuthorRow({
  moment,
  isAvatarDisabled = false,
  onShowOptions,
}: MomentAuthorRowProps) {
  const { t } = useTranslation();
  const { name, avatar } = useMomentUserLookup()(moment.userId);
  const timeAgo = useTimeAgo(moment.createdAt);
  const openFeed = () =>
    router.push({ pathname: '/moments/personal-feed', params: { userId: moment.userId } });
  return (
    <View pointerEvents="box-none" className="flex-row items-center gap-3">
      <Button
        accessibilityLabel={name}
        disabled={isAvatarDisabled}
        className="h-11 w-11 rounded-full"
        onPress={openFeed}
      >
        <Avatar uri={avatar} size={44} name={name} />
      </Button>
      <View pointerEvents="none" className="min-w-0 flex-1">
        <Text numberOfLines={1} className="text-[16px] font-medium leading-[22px] text-text">
          {name}
        </Text>
        <Text className="text-[12px] leading-4 text-text/70">{timeAgo}</Text>
      </View>
      {onShowOptions ? (
        <Button
          accessibilityLabel={t('更多')}
          className="-mr-2.5 h-11 w-11 rounded-full"
          onPress={onShowOptions}
        >
          <MoreIcon />
        </Button>
      ) : null}
    </View>
  );
}
