import { isWeb } from '@/platform/device';
import type { RedrawnImageUri } from '@/platform/images';
import { CropModal } from '@/ui/crop/CropModal';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked photo. If it is null, the modal is closed. */
  uri: string | null;
  /** Called when the user cancels, to pick another photo. */
  onBackToAlbum: () => void;
  /**
   * Called when the user presses Escape in a browser. Must not open the album again, because
   * browsers only open their file chooser after a press on a button.
   */
  onEscape: () => void;
  /** Called after the closing animation, only on iOS. */
  onClosed: () => void;
  onConfirm: (uri: RedrawnImageUri) => void;
}

export const AvatarCropModal = ({ onBackToAlbum, onEscape, ...modal }: AvatarCropModalProps) => (
  <CropModal {...modal} onRequestClose={isWeb ? onEscape : onBackToAlbum}>
    {(editor) => <AvatarCropEditor {...editor} onCancel={onBackToAlbum} />}
  </CropModal>
);
