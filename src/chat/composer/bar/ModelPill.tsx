import { useQuery } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import {
  getModelName,
  isBasicModel,
  ModelSheet,
  ModelSwitch,
  queryParams,
} from '../../model-choice';
import { SheetAbove } from '../SheetAbove';

/** Says which AI model answers, and lets the user choose another one. */
export const ModelPill = memo(() => {
  const { routingKey } = useAtomValue(configAtom);
  const [isOpen, setIsOpen] = useState(false);
  const { data: models } = useQuery({
    ...queryParams.routingModals,
    enabled: !isBasicModel(routingKey),
  });
  const close = () => setIsOpen(false);
  const open = () => {
    sensorTrack.click('chat_model_entry_click');
    setIsOpen(true);
  };
  return (
    <>
      <ModelSwitch label={getModelName(routingKey, models)} onPress={open} />
      <SheetAbove isOpen={isOpen} onClose={close}>
        <ModelSheet show={isOpen} onClose={close} />
      </SheetAbove>
    </>
  );
});
ModelPill.displayName = 'ModelPill';
