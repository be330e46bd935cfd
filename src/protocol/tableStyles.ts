/** The styles of tables in spreadsheets: which there are, and how the table at the cell cursor is set. */

/** The state of this command lists the styles. */
export const tableStylesCommand = '.vyx:TableStyles';

/** Its state describes the table; with arguments it changes the table. */
export const tableSettingsCommand = '.vyx:DatabaseSettings';

export interface TableStyle {
	/** The engine's. */
	Name: string;
	/** The one that people read. */
	UIName: string;
	/** The parts of a table that look different: "WholeTable", "HeaderRow", "FirstRowStripe". */
	Elements: readonly TableStyleElement[];
}

export interface TableStyleElement {
	Type: string;
	/** Hexadecimal digits without "#". */
	FillColor?: string;
}

export interface TableSettings {
	/** Empty or "None" for a table without a style. */
	TableStyleName?: string;
	ContainsHeader: boolean;
	UseFirstColumnFormatting: boolean;
	UseLastColumnFormatting: boolean;
	UseRowStripes: boolean;
	UseColStripes: boolean;
	/** The header has buttons that filter the rows. */
	AutoFilter: boolean;
}

/** What the command calls the settings. */
const argumentNames = [
	['HeaderRow', 'ContainsHeader'],
	['FirstCol', 'UseFirstColumnFormatting'],
	['LastCol', 'UseLastColumnFormatting'],
	['StripedRows', 'UseRowStripes'],
	['StripedCols', 'UseColStripes'],
	['ShowFilters', 'AutoFilter'],
] as const;

const PREFIX = 'DatabaseSettings.';

type Arguments = Record<string, { type: string; value: unknown }>;

export function writeTableSettings(settings: TableSettings): Arguments {
	const flags = argumentNames.map(([name, member]) => [
		PREFIX + name,
		{ type: 'boolean', value: settings[member] },
	]);
	return {
		...Object.fromEntries(flags),
		[`${PREFIX}StyleID`]: { type: 'string', value: settings.TableStyleName || '' },
	};
}

export function readTableSettings(args: unknown): TableSettings {
	const argument = (name: string) => (args as Partial<Arguments> | undefined)?.[PREFIX + name]?.value;
	const flags = argumentNames.map(([name, member]) => [member, argument(name) === true]);
	return { ...Object.fromEntries(flags), TableStyleName: String(argument('StyleID') ?? '') };
}
