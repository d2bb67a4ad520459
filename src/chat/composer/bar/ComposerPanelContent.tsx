import { useRef } from 'react';
import { View } from 'react-native';
import { useDismissOnEscapeOrBackButton } from '@/ui/kit';
import { ChatActionMenu } from '../actions/ChatActionMenu';
import { StickerPicker } from '../stickers/StickerPicker';
import type { ComposerState } from './ComposerState';

/** The content of the visible panel. The Escape key and Android's back button close the panel. */
export function ComposerPanelContent({ bar }: { bar: ComposerState }) {
  const container = useRef<View>(null);
  useDismissOnEscapeOrBackButton(container, () => bar.panels.close());
  return (
    // Prevent Android from removing this view from the native layout, because `ref` refers to it.
    <View ref={container} collapsable={false}>
      {bar.panels.visiblePanel === 'sticker' ? (
        <StickerPicker bottomInset={bar.bottomPadding} onSendSticker={bar.sendSticker} />
      ) : (
        <ActionMenu bar={bar} />
      )}
    </View>
  );
}

function ActionMenu({ bar }: { bar: ComposerState }) {
  const { chatId, actionMenuItems, renderActionMenu, sendImage } = bar;
  if (renderActionMenu) return renderActionMenu({ chatId, onImageSelected: sendImage });
  return <ChatActionMenu contactId={chatId} tiles={actionMenuItems} onImageSelected={sendImage} />;
}
