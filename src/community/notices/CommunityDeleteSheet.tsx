import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { TrashIcon } from '@/ui/icons';
import { Button, DANGER_TEXT_CLASS, SheetInModal } from '@/ui/kit';

const DELETE_LABELS = { delete: '删除此动态', hide: '删除此动态', comment: '删除此留言' };

interface CommunityDeleteSheetProps {
  visible: boolean;
  action: keyof typeof DELETE_LABELS;
  onClose: () => void;
  onDelete: () => void;
}

/** A sheet with a single button, which deletes a post or a comment. */
export function CommunityDeleteSheet({
  visible,
  action,
  onClose,
  onDelete,
}: CommunityDeleteSheetProps) {
  const { t } = useTranslation();
  const label = t(DELETE_LABELS[action]);
  return (
    <SheetInModal show={visible} aria-label={label} onClose={onClose}>
      <View className="mb-2 h-1 w-9 rounded-full bg-text/20" />
      <Button
        accessibilityLabel={label}
        className="min-h-14 w-full flex-row items-center justify-between px-4"
        onPress={() => {
          onDelete();
          onClose();
        }}
      >
        <Text className={`text-[16px] font-medium leading-[22px] ${DANGER_TEXT_CLASS}`}>
          {label}
        </Text>
        <TrashIcon size={24} />
      </Button>
    </SheetInModal>
  );
}
