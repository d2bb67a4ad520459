interface ChangedField<Fields> {
  /** The last known value on the server. */
  confirmedValue: Partial<Fields>[keyof Fields];
  newestChange: Partial<Fields>;
}

export const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

/**
 * Whether a field still shows the value of a change. If not, something else has replaced this value,
 * such as newer data from the server.
 */
export const isChangeShown = <Fields extends object>(
  change: Partial<Fields>,
  name: keyof Fields,
  shownFields: Partial<Fields>,
): boolean => JSON.stringify(shownFields[name]) === JSON.stringify(change[name]);

/**
 * The changes to one record that the app shows before the server has confirmed them. Remembers which
 * values to show if the server rejects a change. Example of a name that the user changes twice:
 *
 * | event                             | shown | `confirmedValue` |
 * |-----------------------------------|-------|------------------|
 * | `begin`: the user enters "Bea"    | Bea   | Ann              |
 * | `begin`: the user enters "Cleo"   | Cleo  | Ann              |
 * | `end`: the server accepts "Bea"   | Cleo  | Bea              |
 * | `end`: the server rejects "Cleo"  | Bea   | no longer needed |
 *
 * Each change must be a new object, because changes are compared by reference.
 */
export class UnconfirmedChanges<Fields extends object> {
  private readonly fields = new Map<keyof Fields, ChangedField<Fields>>();

  /** Adds a change. `shownFields` are the values that the user saw before the change. */
  begin(change: Partial<Fields>, shownFields: Partial<Fields>): void {
    for (const name of getFieldNames(change)) {
      const earlier = this.fields.get(name);
      const isEarlierShown = earlier && isChangeShown(earlier.newestChange, name, shownFields);
      const confirmedValue = isEarlierShown ? earlier.confirmedValue : shownFields[name];
      this.fields.set(name, { confirmedValue, newestChange: change });
    }
  }

  /**
   * Removes a change after the server's response. `savedFields` are the values that the server has
   * saved, or undefined if it has rejected the change. Returns the confirmed values of the changed
   * fields, except fields that the user has changed again in the meantime.
   */
  end(change: Partial<Fields>, savedFields?: Partial<Fields>): Partial<Fields> {
    const confirmedFields: Partial<Fields> = {};
    for (const name of getFieldNames(change)) {
      const field = this.fields.get(name);
      if (!field) continue;
      if (savedFields) field.confirmedValue = savedFields[name];
      if (field.newestChange !== change) continue;
      confirmedFields[name] = field.confirmedValue;
      this.fields.delete(name);
    }
    return confirmedFields;
  }
}
