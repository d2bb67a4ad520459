import { useCallback, useState } from 'react';

/** What the button at the foot of the wallet does for the section above it. */
export interface AssetsPurchaseAction {
  /** Empty for the usual one. */
  label: string;
  onPress: () => void;
  disabled: boolean;
  /** The line under the button; empty for the usual one. */
  hint?: string;
}

export type ReportPurchaseAction = (action: AssetsPurchaseAction) => void;

/** Until the section has said what can be bought. */
export const createDefaultAction = (): AssetsPurchaseAction => ({
  label: '',
  onPress: () => {},
  disabled: true,
});

const isSame = (a: AssetsPurchaseAction, b: AssetsPurchaseAction) =>
  a.label === b.label && a.onPress === b.onPress && a.disabled === b.disabled && a.hint === b.hint;

/** The action that a section has reported last. One that says the same again changes nothing. */
export function usePurchaseAction(): [AssetsPurchaseAction, ReportPurchaseAction] {
  const [action, setAction] = useState(createDefaultAction);
  const report = useCallback(
    (next: AssetsPurchaseAction) => setAction((known) => (isSame(known, next) ? known : next)),
    [],
  );
  return [action, report];
}
