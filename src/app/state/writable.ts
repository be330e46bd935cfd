/** Lets the functions of `app` write its readonly fields, which nobody else may. */
export const writable = <Fields>(record: Fields): { -readonly [Name in keyof Fields]: Fields[Name] } =>
	record;
