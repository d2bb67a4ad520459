import { widgetHost } from '@/platform/widget';
import type { LastMessageInfo } from '@/model';
import { getMessagePreview } from './messagePreview';
import { processAvatar, processWidgetAvatarUri } from './widgetAvatar';

/** A conversation with its newest assistant message. */
export interface WidgetConversation extends LastMessageInfo {
  id: string;
  name: string;
  avatar?: string | number;
}

/** What the message widget draws. */
export interface WidgetMessageData extends WidgetConversation {
  avatar: string;
}

/** The only kind of widget that there is. */
type WidgetKind = 'message';

/** The widget's record of a conversation, or null when the user wrote last. */
export async function getMsgWidgetData(
  info: WidgetConversation,
): Promise<WidgetMessageData | null> {
  if (info.lastMessageRole !== 'assistant') return null;
  const isEmpty = info.lastMessageType === 'text_empty';
  return {
    ...info,
    // The widget may compare this name.
    name: isEmpty ? 'tascal' : info.name,
    avatar: isEmpty
      ? 'default_avatar'
      : await processWidgetAvatarUri(await processAvatar(info.avatar)),
    lastMessage: getMessagePreview(info.lastMessageType, info.lastMessage),
  };
}

export async function updateSpecificWidgetData(
  kind: WidgetKind,
  data: WidgetMessageData,
): Promise<void> {
  if (kind !== 'message') return;
  await widgetHost.setMessage('msg_widget_data', JSON.stringify(data)).catch(() => undefined);
}

export async function reloadSpecificWidget(kind: WidgetKind): Promise<void> {
  if (kind === 'message') await widgetHost.reload().catch(() => undefined);
}

/** Gives the widget a new record and has it drawn. */
export async function syncSpecificDataToWidget(
  kind: WidgetKind,
  data: WidgetMessageData | null | undefined,
): Promise<void> {
  if (!data) return;
  await updateSpecificWidgetData(kind, data);
  await reloadSpecificWidget(kind);
}
