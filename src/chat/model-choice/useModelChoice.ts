import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { updateConfig } from '@/core/profile';
import { atomStore, configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { getAiModelName } from './modelNames';
import { createAiModelsQuery, DEFAULT_MODEL_KEY } from './aiModels';

/**
 * Lets the user select the AI model for all chats. This device uses the model even if the server
 * cannot store the setting, because each AI request contains the model's key.
 */
export function useModelChoice(onClose: () => void) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const query = useQuery(createAiModelsQuery());
  const choices = query.data ?? [];
  const savedKey = useAtomValue(configAtom).routingKey || DEFAULT_MODEL_KEY;
  const [newKey, setNewKey] = useState<string>();
  const selectedKey = newKey ?? savedKey;
  const [saveState, setSaveState] = useState<'idle' | 'saving' | 'failed'>('idle');

  const confirm = async (): Promise<void> => {
    const { isStillCurrent } = startScreenTask();
    const name = getAiModelName(selectedKey, choices);
    sensorTrack.click('chat_model_edit_click', { content_info: { content: name } });
    const newConfig = { ...atomStore.get(configAtom), routingKey: selectedKey };
    atomStore.set(configAtom, newConfig);
    setSaveState('saving');
    try {
      await updateConfig(newConfig);
      setSaveState('idle');
      toast.success(t('已切换到{{name}}', { name }));
      if (isStillCurrent()) onClose();
    } catch (error) {
      // Keep the new model, because the chats on this device already use it. The next change of a
      // chat setting also sends the model to the server. The app never reads it from there.
      setSaveState('failed');
      showErrorToast(error, t('切换失败，请重试'));
    }
  };

  return {
    choices: choices
      .filter(({ enabled }) => enabled)
      .sort((a, b) => a.displayOrder - b.displayOrder),
    listState: {
      isLoading: query.isLoading,
      isError: query.isError,
      onRetry: () => void query.refetch(),
    },
    selectedKey,
    select: setNewKey,
    canConfirm: saveState !== 'saving' && (selectedKey !== savedKey || saveState === 'failed'),
    confirm,
  };
}
