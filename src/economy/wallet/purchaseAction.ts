import { useCallback, useState } from 'react';

/** The label and the action of the purchase button at the bottom of the wallet. */
export interface AssetsPurchaseAction {
  /** If empty, the button shows its default label. */
  label: string;
  onPress: () => void;
  disabled: boolean;
  /** The text of the link to the terms of payment. If empty, the default text is shown. */
  hint?: string;
}

export type PurchaseActionSetter = (action: AssetsPurchaseAction) => void;

/**
 * Returns the initial state of the purchase button: disabled, until the wallet's content sets an
 * action.
 */
export const createDefaultAction = (): AssetsPurchaseAction => ({
  label: '',
  onPress: () => {},
  disabled: true,
});

const isSamePurchaseAction = (a: AssetsPurchaseAction, b: AssetsPurchaseAction) =>
  a.label === b.label && a.onPress === b.onPress && a.disabled === b.disabled && a.hint === b.hint;

/**
 * Returns the current action of the purchase button, and a function that replaces the action.
 * Setting an equal action causes no re-render.
 */
export function usePurchaseActionState(): [AssetsPurchaseAction, PurchaseActionSetter] {
  const [action, setAction] = useState(createDefaultAction);
  const reportAction = useCallback((newAction: AssetsPurchaseAction) => {
    setAction((current) => (isSamePurchaseAction(current, newAction) ? current : newAction));
  }, []);
  return [action, reportAction];
}
