/*
 * Hands both outcomes of a search, results or a phrase without any, to the layer.
 */
import { on } from '../../../app/connection/messageTable';
import { searchNotFound, searchResultSelection } from '../../../protocol/search';

export const searchMessages = [
	on(searchResultSelection, (layer, report) => layer._onSearchResultSelection(report)),
	on(searchNotFound, (layer, phrase) => layer._onSearchNotFoundMsg(phrase)),
];
