import {
  GraphQLError,
  Kind,
  specifiedRules,
  validate,
  type DocumentNode,
  type GraphQLSchema,
  type SelectionSetNode,
  type ValidationContext,
  type ValidationRule,
} from "graphql";

/** Fields within fields. The deepest of the page reads the size of a picture on a page of a message's earlier post. */
const DEEPEST = 14;

export function validateQuery(schema: GraphQLSchema, document: DocumentNode): readonly GraphQLError[] {
  return validate(schema, document, [...specifiedRules, limitDepth]);
}

/** Messages lead to their conversation and back, so that a short query could ask for each of them thousands of times. */
const limitDepth: ValidationRule = (context) => ({
  OperationDefinition(operation) {
    if (depthOf(context, operation.selectionSet) <= DEEPEST) return;
    context.reportError(new GraphQLError("This query is nested too deeply.", { nodes: operation }));
  },
});

function depthOf(
  context: ValidationContext,
  selectionSet: SelectionSetNode | undefined,
  fragments = new Map<string, number>(),
): number {
  let deepest = 0;
  for (const selection of selectionSet?.selections ?? []) {
    let depth: number;
    if (selection.kind === Kind.FRAGMENT_SPREAD) {
      const name = selection.name.value;
      if (!fragments.has(name)) {
        // One that contains itself is refused by another rule.
        fragments.set(name, 0);
        fragments.set(name, depthOf(context, context.getFragment(name)?.selectionSet, fragments));
      }
      depth = fragments.get(name)!;
    } else {
      depth = depthOf(context, selection.selectionSet, fragments) + Number(selection.kind === Kind.FIELD);
    }
    deepest = Math.max(deepest, depth);
  }
  return deepest;
}
