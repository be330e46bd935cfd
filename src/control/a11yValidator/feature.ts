/** What comes with the first check. */

import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import { A11yValidator } from './A11yValidator';
import { A11yValidatorException } from './A11yValidatorException';

// Set when this module loads, so the actions below find a validator.
app.a11yValidator = new A11yValidator();
app.A11yValidatorException = A11yValidatorException;

/**
 * Reads the validator from `app` on each run, not once at load, so an action uses whichever is set
 * there and only warns if none is.
 */
function check(run: (validator: A11yValidator) => void): void {
	if (app.a11yValidator) run(app.a11yValidator);
	else app.console.warn('A11yValidator not available');
}

export const actions: ActionRow[] = [
	['validatedialogsa11y', () => check((validator) => validator.validateAllOpenDialogs())],
	['validatesidebara11y', () => check((validator) => validator.validateSidebar())],
	['validatenotebookbara11y', () => check((validator) => validator.validateNotebookbar())],
];
