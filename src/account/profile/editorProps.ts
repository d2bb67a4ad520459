/** Props of all modals that edit the profile. The modals call `onClose` after a successful save. */
export interface ProfileEditorProps {
  show: boolean;
  onClose: () => void;
}
