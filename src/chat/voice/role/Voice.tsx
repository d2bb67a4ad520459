import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { Blush, ConfirmDialog, Navbar } from '@/ui/kit';
import { SaveBar } from '../../style/page/SaveBar';
import { deleteVoice } from './clonedVoices';
import { getFrequency } from './frequency';
import { submitTitle } from './submitTitle';
import { useRoleVoice } from './useRoleVoice';
import { useVoiceChange } from './useVoiceChange';
import { VoiceCustomEntry } from './VoiceCustomEntry';
import { VoiceExamples } from './VoiceExamples';
import { VoiceFrequency } from './VoiceFrequency';
import { VoiceRenameModal } from './VoiceRenameModal';

type VoiceRouteParams = {
  /** The role's contact id. */
  id?: string;
  /** "1" calls the role once it has a voice. */
  autoStartCall?: string;
};

/** How often a role speaks, and with which voice. */
export function Voice() {
  const { t } = useTranslation();
  const { id = '', autoStartCall } = useRouteParams<VoiceRouteParams>();
  const role = useRoleVoice(id, autoStartCall === '1');
  const { contact, voice } = role;

  const renaming = useVoiceChange<string>(contact, {
    content: 'rename',
    done: '保存成功',
    failed: '保存失败，请稍后重试',
    async run(target, title) {
      const isRenamed = await submitTitle(target, title);
      if (isRenamed) role.follow(target.voiceId, title);
      return isRenamed;
    },
  });
  const deleting = useVoiceChange<void>(contact, {
    content: 'delete',
    done: '音色已删除',
    failed: '删除失败，请稍后重试',
    async run(target) {
      await deleteVoice(target);
      role.drop(target.voiceId);
      return true;
    },
  });
  const isAsking = !!renaming.target || !!deleting.target;

  return (
    <View className="flex-1 bg-background">
      <Blush />
      <Navbar transparent title={t('{{name}}的音色', { name: contact?.name || t('Ta') })} />
      <ScrollView
        className="flex-1"
        scrollEnabled={!isAsking}
        contentContainerClassName="gap-7 px-4 pb-8 pt-2"
      >
        <VoiceFrequency frequency={getFrequency(voice)} onChange={role.setFrequency} />
        <VoiceCustomEntry
          currentVoiceId={voice?.voiceId}
          onChange={role.choose}
          onLongPressRename={renaming.begin}
          onLongPressDelete={deleting.begin}
        />
        <VoiceExamples
          currentVoiceId={voice?.voiceId}
          defaultVoiceId={contact?.voice?.voiceId}
          onChange={role.choose}
        />
      </ScrollView>
      {isAsking ? null : (
        <SaveBar ground="background" disabled={role.isSaving} onSave={role.save} />
      )}
      <VoiceRenameModal
        visible={!!renaming.target}
        initialTitle={renaming.target?.title ?? ''}
        isPending={renaming.isRunning}
        onClose={renaming.close}
        onSubmit={(title) => void renaming.confirm(title)}
      />
      <ConfirmDialog
        show={!!deleting.target}
        title={t('确认删除该音色？')}
        message={t('删除后不可恢复')}
        isDestructive
        confirmText={t('删除')}
        isBusy={deleting.isRunning}
        onClose={deleting.close}
        onConfirm={() => void deleting.confirm()}
      />
    </View>
  );
}
