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
  onClose: () => void;
  /**
   * Called when the name could not be saved, so that the parent opens the modal again. The modal
   * then contains the refused name.
   */
  onReopen: () => void;
  group: ChatGroup;
}

/**
 * Lets the user rename a group. Closes immediately, and opens again if the name cannot be saved.
 */
export function GroupNameModal({ show, onClose, onReopen, group }: GroupNameModalProps) {
  const { t } = useTranslation();
  /** A name that was refused, and that the user can correct. Undefined when the modal closes. */
  const [refusedName, setRefusedName] = useState<string>();
  const startScreenTask = useScreenTaskStarter();
  const close = () => {
    setRefusedName(undefined);
    onClose();
  };
  const reopenWith = (name: string) => {
    setRefusedName(name);
    onReopen();
  };
  const closeAndSave = async (name: string) => {
    // The user may press the button and then the return key, so skip a name that is saved already.
    if (getGroupById(group.id)?.name === name) return;
    const { isStillCurrent } = startScreenTask();
    close();
    const isAccepted = await saveGroupName(group.id, name);
    if (!isAccepted && isStillCurrent()) reopenWith(name);
  };
  return (
    <BottomSheetWrapper
      show={show}
      aria-label={t('修改群名称')}
      enableContentPanningGesture={false}
      onClose={close}
    >
      {/*
       * The sheet mounts the form each time it opens, so the field then begins with `initialName`.
       * The key also resets the field when the group's name changes, for example on another device.
       */}
      <NameForm
        key={group.name}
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
