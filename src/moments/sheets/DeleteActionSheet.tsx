import { Text } from 'react-native';
import { TrashIcon } from '@/ui/icons';
import { Button, DANGER_TEXT_CLASS, SheetInModal } from '@/ui/kit';

interface DeleteSheetProps {
  show: boolean;
  onClose: () => void;
  text: string;
  onDelete: () => void;
}

/** A sheet with a single button that deletes something. */
export const DeleteActionSheet = ({ show, onClose, text, onDelete }: DeleteSheetProps) => (
  <SheetInModal show={show} onClose={onClose} aria-label={text}>
    <Button
      accessibilityLabel={text}
      className="min-h-14 w-full flex-row items-center justify-start gap-3 px-4"
      onPress={() => {
        onDelete();
        onClose();
      }}
    >
      <TrashIcon size={22} />
      <Text className={`text-[16px] leading-[22px] ${DANGER_TEXT_CLASS}`}>{text}</Text>
    </Button>
  </SheetInModal>
);
