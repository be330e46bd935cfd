/** What the user wants done to a sheet. It goes by its hash: others may move it meanwhile, or delete it. */

import { app } from '../../../core/app';
import { sheetCommand } from '../../../protocol/sheets';

type Order = Exclude<keyof typeof sheetCommand, 'insert'>;

export function orderForSheet(order: Order, hash: string, args: object = {}): void {
	app.map.sendVyxCommand(sheetCommand[order], { Sheet: { type: 'string', value: hash }, ...args });
}

export function moveSheet(hash: string, position: number): void {
	orderForSheet('move', hash, { Position: { type: 'long', value: position } });
}

export function colourSheet(hash: string, colour: number): void {
	orderForSheet('color', hash, { Color: { type: 'long', value: colour } });
}
