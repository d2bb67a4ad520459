import { useQuery } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import {
  createAiModelsQuery,
  getAiModelName,
  isDefaultAiModelKey,
  ModelSheet,
  ModelSwitch,
} from '../../model-choice';
import { ComposerModal } from '../ComposerModal';

/**
 * Shows the current AI model. A press opens a modal in which the user can choose a different model.
 */
export const AiModelButton = memo(() => {
  const { routingKey } = useAtomValue(configAtom);
  const [isOpen, setIsOpen] = useState(false);
  const { data: models } = useQuery({
    ...createAiModelsQuery(),
    enabled: !isDefaultAiModelKey(routingKey),
  });
  const closeSheet = () => setIsOpen(false);
  const openSheet = () => {
    sensorTrack.click('chat_model_entry_click');
    setIsOpen(true);
  };
  return (
    <>
      <ModelSwitch label={getAiModelName(routingKey, models)} onPress={openSheet} />
      <ComposerModal isOpen={isOpen} onClose={closeSheet}>
        <ModelSheet show={isOpen} onClose={closeSheet} />
      </ComposerModal>
    </>
  );
});
AiModelButton.displayName = 'ModelPill';
