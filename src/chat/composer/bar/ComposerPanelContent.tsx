import { useRef } from 'react';
import { View } from 'react-native';
import { useDismissOnEscapeOrBackButton } from '@/ui/kit';
import { ChatActionMenu } from '../actions/ChatActionMenu';
import { StickerPicker } from '../stickers/StickerPicker';
import type { ActionMenuControls, ComposerState } from './ComposerState';

/** The content of the visible panel. The Escape key and Android's back button close the panel. */
export function ComposerPanelContent({ bar }: { bar: ComposerState }) {
  const { panels, stickers, actionMenu, bottomPadding } = bar;
  const container = useRef<View>(null);
  useDismissOnEscapeOrBackButton(container, () => panels.close());
  return (
    // Prevent Android from removing this view from the native layout, because `ref` refers to it.
    <View ref={container} collapsable={false}>
      {panels.visiblePanel === 'sticker' && stickers ? (
        <StickerPicker bottomInset={bottomPadding} onSendSticker={stickers.send} />
      ) : null}
      {panels.visiblePanel === 'action' && actionMenu ? <ActionMenu {...actionMenu} /> : null}
    </View>
  );
}

function ActionMenu({ chatId, items, renderMenu, sendImage }: ActionMenuControls) {
  if (renderMenu) return renderMenu({ chatId, onImageSelected: sendImage });
  return <ChatActionMenu contactId={chatId} tiles={items} onImageSelected={sendImage} />;
}
