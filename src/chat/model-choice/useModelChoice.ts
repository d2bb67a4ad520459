import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { isUnanswered, tellOnce } from '@/core/api';
import { updateConfig } from '@/core/profile';
import { configAtom, useAtom } from '@/core/state';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';
import { getModelName } from './modelNames';
import { AUTO_ROUTING_KEY, queryParams } from './routingMappings';

/** The choice of an AI model, which holds once the user confirms it. */
export function useModelChoice(onClose: () => void) {
  const { t } = useTranslation();
  const [config, setConfig] = useAtom(configAtom);
  const begin = useScreenWork();
  const query = useQuery(queryParams.routingModals);
  const choices = query.data ?? [];
  const stored = config.routingKey || AUTO_ROUTING_KEY;
  const [selected, setSelected] = useState(stored);
  const [saving, setSaving] = useState<'idle' | 'busy' | 'failed'>('idle');

  const confirm = async (): Promise<void> => {
    const { isHere } = begin();
    const name = getModelName(selected, choices);
    sensorTrack.click('chat_model_edit_click', { content_info: { content: name } });
    const changed = { ...config, routingKey: selected };
    setConfig(changed);
    setSaving('busy');
    try {
      await updateConfig(changed);
      toast.success(t('已切换到{{name}}', { name }));
      if (isHere()) onClose();
    } catch (error) {
      // The device keeps the choice, so that only the server has to be told again.
      setSaving('failed');
      tellOnce(error, t('切换失败，请重试'));
    }
  };

  return {
    choices: choices
      .filter(({ enabled }) => enabled)
      .sort((a, b) => a.displayOrder - b.displayOrder),
    standIn: {
      isLoading: query.isLoading,
      isError: query.isError,
      isOffline: query.isPaused || isUnanswered(query.error),
      onRetry: () => void query.refetch(),
    },
    selected,
    select: setSelected,
    canConfirm: saving !== 'busy' && (selected !== stored || saving === 'failed'),
    confirm,
  };
}
