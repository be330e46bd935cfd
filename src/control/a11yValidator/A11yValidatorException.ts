/** A fault that the validator has found. It shows with its name ahead of the text. */
export class A11yValidatorException extends Error {
	static readonly PREFIX = 'A11yValidatorException';

	override readonly name = A11yValidatorException.PREFIX;
}
