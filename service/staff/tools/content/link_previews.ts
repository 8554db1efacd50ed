import type { InvalidatedPreview } from "../../../../src/core/records/staff_content";
import { refused } from "../../../http/errors";
import { newId } from "../../../ids";
import { noteDeed } from "../../../core/deeds";
import type { StaffRequest } from "../../rights";

/** On one's own machine each preview is made when somebody asks for it, so there is never an old one left. */
export function invalidatePreview(request: StaffRequest): InvalidatedPreview {
  const { parameters } = request;
  const url = parameters.text("url").trim();
  const distribution = parameters.text("cloudfront_distribution_id").trim();
  if (!URL.canParse(/^\w+:/.test(url) ? url : `https://${url}`)) {
    throw refused("This is no web address.", url);
  }
  noteDeed(request, url, "had its link preview invalidated");
  return {
    aws_result: { Id: newId("invalidation"), Status: "Completed", DistributionId: distribution, Urls: [url] },
  };
}
