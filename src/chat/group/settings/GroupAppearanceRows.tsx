import { router, type Href } from 'expo-router';
import type { ChatGroup } from '@/model';
import { useCheckRouteExists } from '../../composer/actions/useCheckRouteExists';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';
import { pickChatBackground } from '../../settings/pickChatBackground';
import { SettingValueWithArrow } from '../../settings/rows/LinkRow';
import { BackgroundPreview, BubbleStylePreview } from '../../settings/rows/previews';
import { useChatStyle } from '../../style/useChatStyle';
import { getGroupChatId, updateGroup } from '../records/updateGroup';
import { GroupSettingRow } from './GroupSettingRow';

const SEARCH_PATH = '/chat/search';

/** Rows for the group's background and chat bubbles, and for searching its messages. */
export function GroupAppearanceRows({
  group,
  groupInfo,
}: {
  group: ChatGroup;
  groupInfo: GroupAnalyticsInfo;
}) {
  const { id, cid, background = '' } = group;
  const hasScreen = useCheckRouteExists();
  const { bubbleTheme, customBubbleStyle } = useChatStyle(cid).resolvedStyle;
  const open = (pathname: string, params: Record<string, string>) => () =>
    router.navigate({ pathname, params } as Href);
  return (
    <>
      <GroupSettingRow
        groupInfo={groupInfo}
        icon="background"
        titleKey="聊天背景"
        content="chat_background_image"
        right={
          <SettingValueWithArrow>
            <BackgroundPreview background={background} />
          </SettingValueWithArrow>
        }
        onPress={() =>
          void pickChatBackground(
            (address) => updateGroup(id, { background: address, updatedAt: Date.now() }),
            id,
          )
        }
      />
      <GroupSettingRow
        groupInfo={groupInfo}
        icon="bubble"
        titleKey="聊天气泡"
        content="chat_group_bubble_settings"
        right={
          <SettingValueWithArrow>
            <BubbleStylePreview bubbleTheme={bubbleTheme} customBubbleStyle={customBubbleStyle} />
          </SettingValueWithArrow>
        }
        onPress={open('/chat/chat-bubble', { id, cid })}
      />
      {hasScreen(SEARCH_PATH) ? (
        <GroupSettingRow
          groupInfo={groupInfo}
          icon="search"
          titleKey="查找聊天内容"
          event="edit_character_click"
          content="chat_search"
          onPress={open(SEARCH_PATH, { id: getGroupChatId(id), groupId: id })}
        />
      ) : null}
    </>
  );
}
