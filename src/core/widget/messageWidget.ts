import { homeScreenWidget } from '@/platform/widget';
import {
  getMsgWidgetData,
  type HomeScreenWidgetChat,
  type WidgetMessageData,
} from './widgetMessage';

/** The app has only one home-screen widget, which shows the newest message from a role. */
type WidgetKind = 'message';

/** Stores what the widget shows after the next `reloadSpecificWidget`. Never rejects. */
export async function updateSpecificWidgetData(
  _kind: WidgetKind,
  data: WidgetMessageData,
): Promise<void> {
  await homeScreenWidget.setMessage('msg_widget_data', JSON.stringify(data)).catch(() => undefined);
}

/** Makes the system draw the widget again, with the stored data. Never rejects. */
export async function reloadSpecificWidget(_kind: WidgetKind): Promise<void> {
  await homeScreenWidget.reload().catch(() => undefined);
}

/** Stores new data for the widget and shows it. Does nothing without data. Never rejects. */
export async function syncSpecificDataToWidget(
  kind: WidgetKind,
  data: WidgetMessageData | null | undefined,
): Promise<void> {
  if (!data) return;
  await updateSpecificWidgetData(kind, data);
  await reloadSpecificWidget(kind);
}

/** The chat whose message the widget shows, or will show when the avatar is downloaded. */
let newestChat: HomeScreenWidgetChat | undefined;

/**
 * Shows a chat's last message in the widget, unless that message is the user's. Never rejects,
 * because the app does not depend on its widget.
 */
export async function showChatInWidget(chat: HomeScreenWidgetChat): Promise<void> {
  if (chat.lastMessageRole !== 'assistant') return;
  newestChat = chat;
  const data = await getMsgWidgetData(chat);
  // Downloading the avatar can take a long time. Do not replace a message that was shown in the
  // meantime.
  if (newestChat === chat) await syncSpecificDataToWidget('message', data);
}
