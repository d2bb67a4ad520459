import { useState } from 'react';
import { ActionButton } from '../parts/ActionButton';
import { CodeInput } from '../parts/CodeInput';
import { SectionCard } from '../parts/SectionCard';
import type { UpdatePanelState } from './useUpdatePanel';

/**
 * A field for the device's cohort, which is a group of devices that receive the same app updates.
 */
export function UpdateRolloutGroupCard({ panel }: { panel: UpdatePanelState }) {
  const [cohort, setCohort] = useState('');
  const canApply = panel.isEnabled && cohort.trim() !== '';
  const apply = () => {
    const storedCohort = panel.applyCohort(cohort);
    if (storedCohort !== undefined) setCohort(storedCohort);
  };
  return (
    <SectionCard title="Cohort 调试" note="修改后立即用于此设备后续的热更新检查。">
      <CodeInput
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
