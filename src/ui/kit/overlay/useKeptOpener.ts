/** Phones have no order of stops that an overlay could upset. */
export function useKeptOpener(): void {}
