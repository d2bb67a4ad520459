import { syncSpecificDataToWidget } from './specificWidget';
import { getMsgWidgetData, type HomeScreenWidgetChat } from './widgetMessage';

/** The chat whose message the widget shows, or will show when the avatar is downloaded. */
let newestChat: HomeScreenWidgetChat | undefined;

/**
 * Shows a chat's last message in the home-screen widget, unless that message is the user's. Never
 * rejects, because the app does not depend on its widget.
 */
export async function showChatInWidget(chat: HomeScreenWidgetChat): Promise<void> {
  if (chat.lastMessageRole !== 'assistant') return;
  newestChat = chat;
  const data = await getMsgWidgetData(chat);
  // Downloading the avatar can take a long time. Do not replace a message that was shown in the
  // meantime.
  if (newestChat === chat) await syncSpecificDataToWidget('message', data);
}
