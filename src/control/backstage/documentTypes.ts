/** What the backstage calls the types of documents. */

import type { DocumentType } from '../../protocol/session';

export type TemplateType = 'pennar' | 'tavlo' | 'slidra' | 'sketo';

export const templateTypeOf: Record<DocumentType, TemplateType> = {
	text: 'pennar',
	spreadsheet: 'tavlo',
	presentation: 'slidra',
	drawing: 'sketo',
};
