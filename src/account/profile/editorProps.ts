/** What every editor of the profile takes. It closes itself after a successful save. */
export interface ProfileEditorProps {
  show: boolean;
  onClose: () => void;
}
