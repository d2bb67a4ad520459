import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn, truncate } from '@/core/app';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { BottomSheetWrapper, Button, useScreenWork } from '@/ui/kit';
import { keepFocus } from '@/ui/kit/keepFocus';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';
import { GroupNameInput } from './GroupNameInput';
import { saveGroupName } from './saveGroupName';

interface GroupNameModalProps {
  show: boolean;
  onClose: () => void;
  /** A name could not be saved, and is to be seen again. */
  onReopen: () => void;
  group: ChatGroup;
}

/** The sheet in which a group gets another name. It closes at once, and comes back if that fails. */
export function GroupNameModal({ show, onClose, onReopen, group }: GroupNameModalProps) {
  const { t } = useTranslation();
  const [refused, setRefused] = useState<string>();
  const begin = useScreenWork();
  const close = () => {
    setRefused(undefined);
    onClose();
  };
  const save = async (name: string) => {
    // The button and the return key may both be pressed.
    if (getGroupById(group.id)?.name === name) return;
    const { isHere } = begin();
    close();
    if (await saveGroupName(group.id, name)) return;
    if (isHere()) {
      setRefused(name);
      onReopen();
    }
  };
  return (
    <BottomSheetWrapper
      show={show}
      aria-label={t('修改群名称')}
      enableContentPanningGesture={false}
      onClose={close}
    >
      <NameForm
        key={group.name}
        start={refused ?? group.name}
        current={group.name}
        onCancel={close}
        onSave={(name) => void save(name)}
      />
    </BottomSheetWrapper>
  );
}

interface NameFormProps {
  start: string;
  current: string;
  onCancel: () => void;
  onSave: (name: string) => void;
}

function NameForm({ start, current, onCancel, onSave }: NameFormProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(start);
  const name = truncate(draft, GROUP_NAME_LIMIT).trim();
  const canSave = name !== '' && name !== current.trim();
  const save = () => {
    if (canSave) onSave(name);
  };
  return (
    <>
      <View className="mb-2 min-h-12 w-full flex-row items-center justify-between px-1">
        <Button
          {...keepFocus}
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
          {...keepFocus}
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
