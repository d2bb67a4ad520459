import { apiClient } from '@/core/api';

/**
 * The tokens of a sign-in, which may not be stored on the device yet. The user is signed in as soon
 * as the tokens are stored.
 */
export class SignInTokens {
  /** Stores the tokens on the device. Undefined if the tokens are already stored. */
  private storeHeldTokens: (() => void) | undefined;

  private constructor(storeHeldTokens: (() => void) | undefined) {
    this.storeHeldTokens = storeHeldTokens;
  }

  /** Use this for tokens that are not on the device yet. `store` then calls `storeTokens`. */
  static createUnstored(storeTokens: () => void): SignInTokens {
    return new SignInTokens(storeTokens);
  }

  /** Use this for tokens that are already stored on the device. `store` then does nothing. */
  static createStored(): SignInTokens {
    return new SignInTokens(undefined);
  }

  /**
   * Whether the tokens were stored on the device. If not, the next attempt to sign in can use them
   * without another request. `removeFromStorage` resets this to false, but a normal sign-out does
   * not.
   */
  get isStored(): boolean {
    return this.storeHeldTokens === undefined;
  }

  /** Signs the user in by storing the tokens. Does nothing if they are stored already. */
  store(): void {
    this.storeHeldTokens?.();
    this.storeHeldTokens = undefined;
  }

  /**
   * Signs the user out by removing the tokens from the storage. This object keeps a copy of the
   * tokens, so that the user can try again without a new code.
   */
  removeFromStorage(): void {
    this.storeHeldTokens = apiClient.removeSessionAndKeepTokens();
  }
}
