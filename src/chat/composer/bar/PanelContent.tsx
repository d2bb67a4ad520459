import { useRef } from 'react';
import { View } from 'react-native';
import { useDismissRequest } from '@/ui/kit';
import { ChatActionMenu } from '../actions/ChatActionMenu';
import { StickerPicker } from '../stickers/StickerPicker';
import type { ChatBarModel } from './useChatBar';

/** What stands in the panel that is open. The Escape key and a phone's back key close it. */
export function PanelContent({ bar }: { bar: ChatBarModel }) {
  const panel = useRef<View>(null);
  useDismissRequest(panel, () => bar.panels.close());
  return (
    <View ref={panel} collapsable={false}>
      <Content bar={bar} />
    </View>
  );
}

function Content({ bar }: { bar: ChatBarModel }) {
  const { chatId, tiles, panels, renderActionMenu } = bar;
  if (panels.mounted === 'sticker') {
    return <StickerPicker bottomInset={bar.bottomSpace} onSendSticker={bar.sendSticker} />;
  }
  const onImageSelected = bar.sendPicture;
  if (renderActionMenu) return renderActionMenu({ chatId, onImageSelected });
  return <ChatActionMenu contactId={chatId} tiles={tiles} onImageSelected={onImageSelected} />;
}
