/** An open spreadsheet. Its parts are its sheets, which go by their index. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { Formats } from '../files/formats';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import type { Edit } from '../text/TextModel';
import type { Person } from '../View';
import { readCsv, writeCsv } from './csv';
import { paintSheet } from './paint';
import { type Address, Sheet } from './Sheet';
import { SheetView } from './SheetView';

export class SheetDocument extends OpenDocument<SheetView> {
	override readonly type = 'spreadsheet';
	override readonly formats: Formats<SheetDocument> = new Map([
		['csv', ['text/csv; charset=utf-8', (document: SheetDocument) => document.write()]],
	]);
	readonly sheets: readonly Sheet[];

	constructor(name: string, file: string, nextNumber: () => number) {
		super(name, nextNumber);
		this.sheets = readCsv(file).map((sheet) => new Sheet(sheet));
	}

	override get outline(): string {
		return JSON.stringify(this.sheets.map(({ size }) => size));
	}

	override hasPart(part: string): boolean {
		return part in this.sheets;
	}

	override statusFor({ part, sheet }: SheetView) {
		return {
			...sheet.size,
			partscount: this.sheets.length,
			selectedpart: String(part),
			parts: this.sheets.map(({ name }) => ({ name, visible: 1 })),
		};
	}

	override paint(context: SKRSContext2D, area: PaintArea): void {
		const sheet = this.sheets[Number(area.part)];
		if (sheet) paintSheet(context, sheet, area);
	}

	override write(): string {
		return writeCsv(this.sheets.map((sheet) => sheet.toStored()));
	}

	writeCell(edit: Edit, part: number, at: Address, text: string): void {
		this.sheets[part].write(edit, at, text);
		this.noteCell(part, at);
	}

	protected override makeView(...person: Person): SheetView {
		return new SheetView(this, ...person);
	}

	private noteCell(part: number, at: Address): void {
		const [left, top, width, height] = this.sheets[part].areaOf(at);
		this.noteChange({ part: String(part), left, top, right: left + width, bottom: top + height });
		this.noteEdit();
	}
}
