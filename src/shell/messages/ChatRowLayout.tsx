import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { preloadChat } from '@/roles/chatPreloading';
import type { PressPoint } from '@/ui/kit/menu/openMenuAtPress';
import { useMenuGestures } from '@/ui/kit/menu/useMenuGestures';
import { formatListTimestamp } from '@/ui/kit/shared/formatListTimestamp';

/**
 * Props of both kinds of rows, for roles and for groups. The list passes these values to each row,
 * because a hook in each row would slow down the app's start.
 */
export interface SharedConversationRowProps {
  unreadCount: number;
  shouldShowImage: boolean;
  /**
   * Any time of the current day, in milliseconds. Message times are formatted relative to this day.
   */
  today: number;
  t: TFunction;
}

interface ChatRowLayoutProps extends Pick<SharedConversationRowProps, 'today' | 't'> {
  id: string;
  avatar: ReactNode;
  name: string;
  /** Labels between the name and the time. */
  tags?: ReactNode;
  time?: number;
  /** The preview of the last message. While it is undefined, the row shows a placeholder. */
  preview?: ReactNode;
  isPinned: boolean;
  onPress: () => void;
  onOpenMenu: (at: PressPoint) => void;
}

export function ChatRowLayout({
  id,
  avatar,
  name,
  tags,
  time,
  preview,
  isPinned,
  today,
  t,
  onPress,
  onOpenMenu,
}: ChatRowLayoutProps) {
  const preload = () => void preloadChat(id);
  const menuGestures = useMenuGestures(onOpenMenu);
  return (
    <Pressable
      accessibilityRole="button"
      testID="chat-row"
      onHoverIn={preload}
      onPressIn={preload}
      onPress={onPress}
      {...menuGestures}
      className={cn(
        'flex-row items-center gap-3 px-4 py-3 hover:bg-text/5 focus-visible:-outline-offset-2 active:bg-text/10',
        isPinned && 'bg-primary/10',
      )}
    >
      {avatar}
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row items-center gap-1.5">
          <Text
            numberOfLines={1}
            className="shrink text-[16px] font-medium leading-[22px] text-text"
          >
            {name}
          </Text>
          {tags}
          {time ? (
            <Text className="ml-auto shrink-0 pl-2 text-[12px] leading-4 text-text/70">
              {formatListTimestamp(time, t, today)}
            </Text>
          ) : null}
        </View>
        {preview === undefined ? (
          <View className="my-[5px] h-2 w-1/2 rounded-full bg-text/10" />
        ) : (
          <Text numberOfLines={1} className="text-[13px] leading-[18px] text-text/70">
            {preview}
          </Text>
        )}
      </View>
    </Pressable>
  );
}
