import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { prepareChat } from '@/roles/openChat';
import { menuGestures, type ScreenPoint } from '@/ui/kit/menu/menuGestures';
import { formatListTimestamp } from '@/ui/kit/shared/formatListTimestamp';

/** What the list gives to every row: a hook in each row would slow the start down. */
export interface RowProps {
  unreadCount: number;
  showsPicture: boolean;
  /** Any time of the present day; times are told from it. */
  today: number;
  t: TFunction;
}

interface ConversationRowProps extends Pick<RowProps, 'today' | 't'> {
  id: string;
  picture: ReactNode;
  name: string;
  /** Between the name and the time. */
  marks?: ReactNode;
  time?: number;
  /** A bar holds its place until it is known. */
  preview?: ReactNode;
  isPinned: boolean;
  onPress: () => void;
  onOpenMenu: (at: ScreenPoint) => void;
}

/** A chat in the list of chats. */
export function ConversationRow({
  id,
  picture,
  name,
  marks,
  time,
  preview,
  isPinned,
  today,
  t,
  onPress,
  onOpenMenu,
}: ConversationRowProps) {
  const prepare = () => prepareChat(id);
  return (
    <Pressable
      accessibilityRole="button"
      testID="chat-row"
      onHoverIn={prepare}
      onPressIn={prepare}
      onPress={onPress}
      {...menuGestures(onOpenMenu)}
      className={cn(
        'flex-row items-center gap-3 px-4 py-3 hover:bg-text/5 focus-visible:-outline-offset-2 active:bg-text/10',
        isPinned && 'bg-primary/10',
      )}
    >
      {picture}
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row items-center gap-1.5">
          <Text
            numberOfLines={1}
            className="shrink text-[16px] font-medium leading-[22px] text-text"
          >
            {name}
          </Text>
          {marks}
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
