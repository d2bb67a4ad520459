import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { ConfirmDialog, Navbar, PageTopGradient } from '@/ui/kit';
import { SaveBar } from '../../style/page/SaveBar';
import { getVoiceMessageFrequency } from './voiceMessageFrequencies';
import { useRoleVoiceEditor } from './useRoleVoiceEditor';
import { useVoiceDeleteModal, useVoiceRenameModal } from './useVoiceDialogs';
import { VoiceCustomEntry } from './VoiceCustomEntry';
import { VoiceExamples } from './VoiceExamples';
import { VoiceFrequency } from './VoiceFrequency';
import { VoiceRenameModal } from './VoiceRenameModal';

type VoiceRouteParams = {
  /** The contact id of the role. */
  id?: string;
  /** If "1", the screen starts a voice call as soon as the user has saved a voice for the role. */
  autoStartCall?: string;
};

/**
 * The screen where the user chooses a role's voice, and how often the role sends voice messages.
 */
export function Voice() {
  const { t } = useTranslation();
  const { id = '', autoStartCall } = useRouteParams<VoiceRouteParams>();
  const roleVoice = useRoleVoiceEditor(id, autoStartCall === '1');
  const { contact, voice } = roleVoice;

  const renaming = useVoiceRenameModal(roleVoice);
  const deleting = useVoiceDeleteModal(roleVoice);
  const isModalOpen = !!renaming.target || !!deleting.target;

  return (
    <View className="flex-1 bg-background">
      <PageTopGradient />
      <Navbar transparent title={t('{{name}}的音色', { name: contact?.name || t('Ta') })} />
      <ScrollView
        className="flex-1"
        scrollEnabled={!isModalOpen}
        contentContainerClassName="gap-7 px-4 pb-8 pt-2"
      >
        <VoiceFrequency
          frequency={getVoiceMessageFrequency(voice)}
          onChange={roleVoice.setFrequency}
        />
        <VoiceCustomEntry
          currentVoiceId={voice?.voiceId}
          onChange={roleVoice.chooseVoice}
          onLongPressRename={renaming.open}
          onLongPressDelete={deleting.open}
        />
        <VoiceExamples
          currentVoiceId={voice?.voiceId}
          defaultVoiceId={contact?.voice?.voiceId}
          onChange={roleVoice.chooseVoice}
        />
      </ScrollView>
      {isModalOpen ? null : (
        <SaveBar pageColor="background" disabled={roleVoice.isSaving} onSave={roleVoice.save} />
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
