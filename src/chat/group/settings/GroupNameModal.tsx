import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn, truncate } from '@/core/app';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { BottomSheetWrapper, Button, useScreenTaskStarter } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';
import { GroupNameInput } from './GroupNameInput';
import { saveGroupName } from './saveGroupName';

interface GroupNameModalProps {
  show: boolean;
  /** Called when the user cancels, and as soon as the user has chosen a name. */
  onClose: () => void;
  /**
   * Called when the chosen name could not be saved. The parent must then show the modal again, so
   * that the user can correct the name.
   */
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
    // The user may press the button and then the return key. `saveGroupName` changes the group
    // before its first `await`, so the second press finds the new name here.
    if (getGroupById(group.id)?.name === name) return;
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
      {/*
       * The sheet mounts the form each time it opens. While it is open, the form keeps what the
       * user types, even if the group's name changes.
       */}
      <NameForm
        initialName={refusedName ?? group.name}
        currentName={group.name}
        onCancel={close}
        onSave={(name) => void closeAndSave(name)}
      />
    </BottomSheetWrapper>
  );
}

interface NameFormProps {
  initialName: string;
  currentName: string;
  onCancel: () => void;
  onSave: (name: string) => void;
}

function NameForm({ initialName, currentName, onCancel, onSave }: NameFormProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(initialName);
  const name = truncate(draft, GROUP_NAME_LIMIT).trim();
  const canSave = name !== '' && name !== currentName.trim();
  const save = () => {
    if (canSave) onSave(name);
  };
  return (
    <>
      <View className="mb-2 min-h-12 w-full flex-row items-center justify-between px-1">
        <Button
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
          text={t('取消')}
          className="min-h-11 min-w-16 px-1"
          textClassName="text-[16px] text-text/70"
          onPress={onCancel}
        />
        <Text
          role="heading"
          numberOfLines={1}
          className="shrink text-[17px] font-bold leading-[22px] text-text"
        >
          {t('修改群名称')}
        </Text>
        <Button
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
          text={t('完成')}
          disabled={!canSave}
          className="min-h-11 min-w-16 px-1"
          textClassName={cn(
            'text-[16px] font-bold',
            canSave ? 'text-[#F25483] dark:text-primary' : 'text-text/70',
          )}
          onPress={save}
        />
      </View>
      <GroupNameInput
        value={draft}
        onChangeText={setDraft}
        onSubmitEditing={save}
        placeholder={t('群聊名称')}
      />
    </>
  );
}
