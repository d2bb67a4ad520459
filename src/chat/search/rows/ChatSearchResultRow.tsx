import { useState } from 'react';
import { View, type LayoutChangeEvent } from 'react-native';
import { cn } from '@/core/app';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Contact, LocalMessage } from '@/model';
import { Avatar, formatListTimestamp, ThemedText, useAppWidth } from '@/ui/kit';
import type { ChatSearchResultContent } from '../content/getChatSearchResultContent';
import { canShowResultMedia, SearchResultMedia } from './SearchResultMedia';
import { PressableResult, RESULT_PADDING } from './PressableResult';
import { SearchResultSnippet } from './SearchResultSnippet';
import { useSearchScreenColors } from './useSearchScreenColors';

export interface ChatSearchResultItem {
  message: LocalMessage;
  content: ChatSearchResultContent;
  name: string;
  avatar?: string | number;
}

interface ChatSearchResultRowProps {
  item: ChatSearchResultItem;
  /** The text to highlight. May be empty. */
  query: string;
  /** The role in this chat. The role's settings determine the colours of its voice messages. */
  contact?: Contact;
  selected: boolean;
  showTopDivider?: boolean;
  onPress: () => void;
}

const AVATAR_WIDTH = 36;
const GAP = 6;
/**
 * The width of the padding, avatar and gap in a row, in points. Used to estimate the width of the
 * text. If the estimate is wrong, the text changes its length after the first layout.
 */
const ROW_WIDTH_WITHOUT_TEXT = 2 * RESULT_PADDING + AVATAR_WIDTH + GAP;

/**
 * Returns the width of a view, and the layout handler that measures it. Before the first layout,
 * returns `estimatedWidth`.
 */
function useMeasuredWidth(estimatedWidth: number) {
  const [measuredWidth, setMeasuredWidth] = useState<number>();
  const width = measuredWidth ?? estimatedWidth;
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    // Ignore differences of up to one point, which are caused by rounding. Storing them would
    // re-render the text without changing it.
    if (Math.abs(layout.width - width) > 1) setMeasuredWidth(layout.width);
  };
  return { width, onLayout };
}

export function ChatSearchResultRow({
  item: { message, content, name, avatar },
  query,
  contact,
  selected,
  showTopDivider,
  onPress,
}: ChatSearchResultRowProps) {
  const { t } = useTranslation();
  const { avatarBorder } = useSearchScreenColors();
  const startOfToday = useStartOfToday();
  const { width, onLayout } = useMeasuredWidth(Math.max(0, useAppWidth() - ROW_WIDTH_WITHOUT_TEXT));
  const showsMedia = canShowResultMedia(content);
  return (
    <PressableResult
      selected={selected}
      showTopDivider={showTopDivider}
      onPress={onPress}
      className={cn('min-h-[70px] flex-row py-3', showsMedia ? 'items-start' : 'items-center')}
    >
      <View
        className="items-center justify-center rounded-full border"
        style={{ width: AVATAR_WIDTH, height: AVATAR_WIDTH, borderColor: avatarBorder }}
      >
        <Avatar uri={avatar} size={34} name={name} />
      </View>
      <View className="min-w-0 flex-1" style={{ marginLeft: GAP }} onLayout={onLayout}>
        <View className="flex-row justify-between gap-3">
          <ThemedText type="xs" numberOfLines={1} className="shrink text-text/70">
            {name}
          </ThemedText>
          <ThemedText type="xs" className="text-text/70">
            {formatListTimestamp(message.createdAt, t, startOfToday)}
          </ThemedText>
        </View>
        {showsMedia ? (
          <View pointerEvents="none" className="mt-1.5 items-start">
            <SearchResultMedia
              message={message}
              content={content}
              contact={contact}
              query={query}
              width={width}
            />
          </View>
        ) : (
          <View className="mt-[3px]">
            <SearchResultSnippet text={content.text} query={query} width={width} />
          </View>
        )}
      </View>
    </PressableResult>
  );
}
