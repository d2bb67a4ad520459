import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatTimestamp } from '@/core/i18n/timeLabels';
import { contactsAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { MomentsNotification } from '@/model';
import { Avatar } from '@/ui/kit';
import { useTimeAgo } from '../card';
import { MomentThumbnail } from './MomentThumbnail';

interface NotificationCardProps {
  notification: MomentsNotification;
  onPress: () => void;
}

/**
 * A row about a role that has liked or commented on one of the user's moments (posts in the feed),
 * or has replied to one of the user's comments.
 */
export function NotificationCard({ notification, onPress }: NotificationCardProps) {
  const { t } = useTranslation();
  const { type, userId, momentId, content, createdAt } = notification;
  const role = useAtomValue(contactsAtom).find(({ id }) => id === userId);
  const moment = useAtomValue(momentsAtom).find(({ id }) => id === momentId);
  const timeAgo = useTimeAgo(createdAt, formatTimestamp);
  const name = role?.name ?? t('未知用户');
  // Also show "commented on your moment" if the role has replied to the user's comment.
  const actionText = t(type === 'like' ? '点赞了你的动态' : '评论了你的动态');
  const commentText = type === 'comment' ? content : undefined;

  return (
    <View className="rounded-[20px] bg-surface">
      {/* This press target lies behind the content, because a button must not contain other buttons. */}
      <Pressable
        role="button"
        aria-label={[`${name} ${actionText}`, commentText].filter(Boolean).join(': ')}
        style={StyleSheet.absoluteFill}
        onPress={onPress}
      />
      <View pointerEvents="box-none" className="flex-row items-center gap-3 p-3">
        <View pointerEvents="none" className="rounded-full border border-primary/30 p-0.5">
          <Avatar uri={role?.avatar} size={40} name={name} />
        </View>
        <View pointerEvents="none" className="min-w-0 flex-1">
          <Text className="text-[15px] leading-[21px] text-text">
            <Text className="font-medium">{name}</Text>
            {` ${actionText}`}
          </Text>
          <Text className="mt-0.5 text-[12px] leading-4 text-text/70">{timeAgo}</Text>
          {commentText ? (
            <Text numberOfLines={1} className="mt-1.5 text-[14px] leading-5 text-text/80">
              {commentText}
            </Text>
          ) : null}
        </View>
        <MomentThumbnail moment={moment} />
      </View>
    </View>
  );
}
