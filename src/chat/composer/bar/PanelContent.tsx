import { ChatActionMenu } from '../actions/ChatActionMenu';
import { StickerPicker } from '../stickers/StickerPicker';
import type { ChatBarModel } from './useChatBar';

/** What stands in the panel that is open. */
export function PanelContent({ bar }: { bar: ChatBarModel }) {
  const { chatId, tiles, panels, renderActionMenu } = bar;
  if (panels.mounted === 'sticker') {
    return <StickerPicker bottomInset={bar.bottomSpace} onSendSticker={bar.sendSticker} />;
  }
  const onImageSelected = bar.sendPicture;
  if (renderActionMenu) return renderActionMenu({ chatId, onImageSelected });
  return <ChatActionMenu contactId={chatId} tiles={tiles} onImageSelected={onImageSelected} />;
}
