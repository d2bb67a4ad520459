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
   * Called when the user closes the modal with the Escape key of a browser. This must not return to
   * the album, because browsers open their file chooser only after a press.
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
