import { useCallback, useState } from 'react';

/** What the purchase button at the bottom of the wallet shows and does. */
export interface AssetsPurchaseAction {
  /** If empty, the button shows its default label. */
  label: string;
  onPress: () => void;
  disabled: boolean;
  /** The text of the link under the button. If empty, the default text is shown. */
  hint?: string;
}

export type ReportPurchaseAction = (action: AssetsPurchaseAction) => void;

/** Creates a disabled action, for the time before a section of the wallet has set one. */
export const createDefaultAction = (): AssetsPurchaseAction => ({
  label: '',
  onPress: () => {},
  disabled: true,
});

const isSameAction = (a: AssetsPurchaseAction, b: AssetsPurchaseAction) =>
  a.label === b.label && a.onPress === b.onPress && a.disabled === b.disabled && a.hint === b.hint;

/**
 * Returns the current action of the purchase button, and a function with which the visible section
 * of the wallet sets it. An equal action causes no re-render.
 */
export function usePurchaseAction(): [AssetsPurchaseAction, ReportPurchaseAction] {
  const [action, setAction] = useState(createDefaultAction);
  const reportAction = useCallback((newAction: AssetsPurchaseAction) => {
    setAction((current) => (isSameAction(current, newAction) ? current : newAction));
  }, []);
  return [action, reportAction];
}
