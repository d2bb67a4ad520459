import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { updateConfig } from '@/core/profile';
import { configAtom, useAtom } from '@/core/state';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';
import { getModelName } from './modelNames';
import { AUTO_ROUTING_KEY, queryParams } from './routingMappings';

/**
 * Holds the AI model that the user has selected. When the user confirms, all chats use this model.
 */
export function useModelChoice(onClose: () => void) {
  const { t } = useTranslation();
  const [config, setConfig] = useAtom(configAtom);
  const beginSaving = useScreenTask();
  const query = useQuery(queryParams.routingModals);
  const choices = query.data ?? [];
  const savedKey = config.routingKey || AUTO_ROUTING_KEY;
  const [selectedKey, setSelectedKey] = useState(savedKey);
  const [saveState, setSaveState] = useState<'idle' | 'saving' | 'failed'>('idle');

  const confirm = async (): Promise<void> => {
    const { isStillCurrent } = beginSaving();
    const name = getModelName(selectedKey, choices);
    sensorTrack.click('chat_model_edit_click', { content_info: { content: name } });
    const newConfig = { ...config, routingKey: selectedKey };
    setConfig(newConfig);
    setSaveState('saving');
    try {
      await updateConfig(newConfig);
      setSaveState('idle');
      toast.success(t('已切换到{{name}}', { name }));
      if (isStillCurrent()) onClose();
    } catch (error) {
      // The new model is stored on this device, but not on the server, so let the user press the
      // button again to retry.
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
    select: setSelectedKey,
    canConfirm: saveState !== 'saving' && (selectedKey !== savedKey || saveState === 'failed'),
    confirm,
  };
}
