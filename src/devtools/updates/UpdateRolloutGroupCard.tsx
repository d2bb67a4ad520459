/*
 * Lets a developer type a cohort and apply it to this device through the panel. The field starts
 * empty and shows the current cohort as its placeholder.
 */
import { useState } from 'react';
import { ActionButton } from '../parts/ActionButton';
import { InputWithoutAutocorrect } from '../parts/InputWithoutAutocorrect';
import { SectionCard } from '../parts/SectionCard';
import type { AppUpdatePanelState } from './useAppUpdatePanel';

/**
 * A field for the device's cohort, which is a group of devices that receive the same app updates.
 */
export function UpdateRolloutGroupCard({ panel }: { panel: AppUpdatePanelState }) {
  const [cohort, setCohort] = useState('');
  // Guards both the button and the keyboard's submit key, so blank text is not applied from
  // either.
  const canApply = panel.isEnabled && cohort.trim() !== '';
  const apply = () => {
    const storedCohort = panel.applyCohort(cohort);
    // Undefined means that the cohort was not accepted. The typed text then stays, so that the
    // user can correct it.
    if (storedCohort !== undefined) setCohort(storedCohort);
  };
  return (
    <SectionCard title="Cohort 调试" note="修改后立即用于此设备后续的热更新检查。">
      <InputWithoutAutocorrect
        aria-label="Cohort"
        placeholder={panel.info?.cohort ?? '输入 cohort'}
        editable={panel.isEnabled}
        value={cohort}
        onChangeText={setCohort}
        onSubmitEditing={canApply ? apply : undefined}
      />
      <ActionButton label="应用 cohort" disabled={!canApply} onPress={apply} />
    </SectionCard>
  );
}
