/** A button, a field or a list of a form. Whoever shows it draws it from its description. */

import type { FormControl } from '../../../src/protocol/vectors/formControls';
import type { Primitive } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../fields';
import { checksumOf } from '../graphics';
import type { Place } from '../places';
import { primitive } from '../primitive';

export function controlOf({ control }: ObjectFields, { matrix }: Place): Primitive[] {
	if (!control) return [];
	const { file, ...model } = control;
	const checksum = file === undefined ? undefined : checksumOf(file);
	return [
		primitive<FormControl>({
			type: 'formControl',
			matrix: matrix.toArray(),
			...model,
			...(checksum !== undefined && { checksum }),
		}),
	];
}
