/** What people do to the drawing objects of a page by their ids. Everything else about them is a command. */

import { isPossible, jsonForm, number, optional, type TokenType, tokenForm, word } from '../forms';
import type { MatrixValues } from '../vectors/primitives';
import { ids } from './selection';

/** → */
export const deleteObjects = tokenForm('deleteobjects', { ids, sequence: optional(number) });

/** ← These stay, whatever the page shows. */
export const deleteObjectsRefused = jsonForm<{ objectIds: number[] }>('deleteobjectsrefused:');

export interface PlacedObject {
	id: number;
	/** Where its unit square lies on the page. */
	transform: MatrixValues;
}

/** Objects by their ids, each with a matrix of so many numbers. */
export const matrices = (length: number): TokenType<PlacedObject[]> => ({
	write: (objects) => objects.map(({ id, transform }) => [id, ...transform].join(',')).join(';'),
	read(list) {
		const objects = list.split(';').map((object) => object.split(',').map(Number));
		if (!objects.every((values) => values.length === 1 + length && values.every(isPossible)))
			return undefined;
		return objects.map(([id, ...transform]) => ({ id, transform }));
	},
});

/** → */
export const setObjectTransform = tokenForm('setobjecttransform', {
	to: matrices(6),
	sequence: optional(number),
});

/** What a shape can be made into. */
export type ObjectConversion = 'curve' | 'polygon' | 'contour' | 'editable';

/** → The objects keep their ids. */
export const convertObjects = tokenForm('convertobjects', {
	ids,
	to: word as TokenType<ObjectConversion>,
	sequence: optional(number),
});
