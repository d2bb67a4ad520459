import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { ChatGroup } from '@/model';
import { BottomSheetWrapper, useScreenTaskStarter } from '@/ui/kit';
import { GroupNameForm } from './GroupNameForm';
import { saveGroupName } from './saveGroupName';

interface GroupNameModalProps {
  show: boolean;
  /** Called when the user cancels, and as soon as the user has chosen a name. */
  onClose: () => void;
  /** Called when the chosen name could not be saved, so that the user can correct it. */
  onReopen: () => void;
  group: ChatGroup;
}

/**
 * Lets the user rename a group. Closes as soon as the user confirms the new name, and opens again
 * if the name cannot be saved.
 */
export function GroupNameModal({ show, onClose, onReopen, group }: GroupNameModalProps) {
  const { t } = useTranslation();
  /** The name that could not be saved. Undefined after the user has closed the modal. */
  const [refusedName, setRefusedName] = useState<string>();
  const startScreenTask = useScreenTaskStarter();
  const close = () => {
    setRefusedName(undefined);
    onClose();
  };
  const closeAndSave = async (name: string) => {
    const { isStillCurrent } = startScreenTask();
    close();
    const isAccepted = await saveGroupName(group.id, name);
    if (isAccepted || !isStillCurrent()) return;
    setRefusedName(name);
    onReopen();
  };
  return (
    <BottomSheetWrapper
      show={show}
      aria-label={t('修改群名称')}
      enableContentPanningGesture={false}
      onClose={close}
    >
      {/* The sheet mounts a new form each time it opens. */}
      <GroupNameForm
        initialName={refusedName ?? group.name}
        currentName={group.name}
        onCancel={close}
        onSave={(name) => void closeAndSave(name)}
      />
    </BottomSheetWrapper>
  );
}
