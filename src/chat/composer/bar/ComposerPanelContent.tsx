import { useRef } from 'react';
import { View } from 'react-native';
import { useDismissOnEscapeOrBackButton } from '@/ui/kit';
import { ChatActionMenu } from '../actions/ChatActionMenu';
import { StickerPicker } from '../stickers/StickerPicker';
import type { ComposerState } from './useComposer';
import { useComposerBottomPadding } from './useComposerBottomPadding';

/** The content of the visible panel. The Escape key and Android's back button close the panel. */
export function ComposerPanelContent({ bar }: { bar: ComposerState }) {
  const { panels, sending } = bar;
  const bottomPadding = useComposerBottomPadding();
  const container = useRef<View>(null);
  useDismissOnEscapeOrBackButton(container, () => panels.close());
  return (
    // Prevent Android from removing this view from the native layout, because `ref` refers to it.
    <View ref={container} collapsable={false}>
      {panels.visiblePanel === 'sticker' ? (
        <StickerPicker bottomInset={bottomPadding} onSendSticker={sending.sendSticker} />
      ) : null}
      {panels.visiblePanel === 'action' ? <ActionMenu bar={bar} /> : null}
    </View>
  );
}

function ActionMenu({ bar }: { bar: ComposerState }) {
  const { actionMenu, sending, panels } = bar;
  const { chatId, renderActionMenu } = bar.props;
  const onImageSelected = (uri: string) => {
    sending.sendImage(uri);
    panels.close();
  };
  if (renderActionMenu) return renderActionMenu({ chatId, onImageSelected });
  return (
    <ChatActionMenu
      contactId={chatId}
      tiles={actionMenu?.items ?? []}
      onImageSelected={onImageSelected}
    />
  );
}
