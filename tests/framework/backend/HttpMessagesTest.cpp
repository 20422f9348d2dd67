#include <gtest/gtest.h>

#include "framework/attributes/AttrDic.h"
#include "framework/backend/http/HttpEncoding.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/backend/http/HttpResponse.h"

namespace Quarrow::Network {
namespace {

using Method = HttpRequest::MethodType;

TEST(HttpRequest, PutsParametersIntoTheFormOfAPostAndOtherwiseIntoTheQuery) {
  HttpRequest get("http://host/a?first=1");
  get.AddParam("text", "a+b & [c]=%");
  get.AddParam("first", "2");
  EXPECT_EQ(get.GetUrl()->GetQuery(), "first=2&text=a%2Bb%20%26%20%5Bc%5D%3D%25");

  HttpRequest form("http://host/a", Method::POST);
  form.AddParam("a", "");
  form.AddParam("b", "2");
  form.AddParam("c", "3");
  form.RemoveParam("b");
  EXPECT_EQ(form.GetBody(), "a=&c=3");
  EXPECT_EQ(form.GetHeader("Content-Type"), "application/x-www-form-urlencoded");

  HttpRequest json("http://host/a", Method::POST);
  json.AddHeader("Content-Type", "application/json");
  json.SetBody("{}");
  json.AddParam("a", "1");
  EXPECT_EQ(json.GetBody(), "{}");
  EXPECT_EQ(json.GetUrl()->ToString(), "http://host/a?a=1");
}

TEST(HttpRequest, KeepsOtherAcceptedEncodingsAndRefusesBadHeaders) {
  HttpRequest request;
  EXPECT_EQ(request.ToStringHeaders(), "Accept-Encoding: deflate,gzip\n");
  request.SetAcceptCompressed(false);
  EXPECT_EQ(request.ToStringHeaders(), "");
  request.AddHeader("Accept-Encoding", "br, ");
  request.SetAcceptCompressed(true);
  EXPECT_EQ(request.GetHeader("Accept-Encoding"), "br,deflate,gzip");
  EXPECT_THROW(request.AddHeader("Accept-Encoding", "x"), Engine::DuplicateKeyError);
  EXPECT_THROW(request.AddHeader("Name", "x\nOther: y"), Engine::ArgumentError);
}

TEST(HttpRequest, EncodesItsBodyOnce) {
  HttpRequest request("http://host/", Method::POST);
  request.SetBody("packet");
  request.SetCompressBody(true);
  request.BeforeSend();
  request.BeforeSend();
  EXPECT_EQ(HttpEncoding::Decode(request.GetBody(), request.GetHeader("Content-Encoding")), "packet");
}

TEST(HttpRequest, IsStoredWithoutItsCodingAndInWholeSeconds) {
  HttpRequest request("http://host/a?session_id=secret&sessionId=secret&b=1", Method::PUT);
  request.SetBody(std::string("\0\xff", 2));
  request.SetTimeout(2.5f);
  request.SetCompressBody(true);
  request.SetAcceptCompressed(false);
  HttpRequest clone = request.Clone();
  EXPECT_EQ(clone.GetUrl(), request.GetUrl());
  EXPECT_EQ(clone.GetBody(), request.GetBody());
  EXPECT_EQ(clone.GetTimeout(), 2);
  EXPECT_FALSE(clone.GetCompressBody());

  EXPECT_THROW(clone.FromAttr(*Engine::Make<Attributes::AttrDic>()), Engine::FormatError);
  EXPECT_EQ(clone.ToString(), "PUT http://host/a?session_id=&sessionId=&b=1\n");
}

TEST(HttpResponse, TellsErrorsThatMayPassFromThoseThatStay) {
  for (const int status : {200, 304, 399}) EXPECT_FALSE(HttpResponse(status).HasError()) << status;
  for (const int status : {408, 475, 477, 500, 599}) EXPECT_TRUE(HttpResponse(status).HasRecoverableError());
  for (const int status : {0, 199, 400, 404, 409, 476, 600}) {
    EXPECT_TRUE(HttpResponse(status).HasError()) << status;
    EXPECT_FALSE(HttpResponse(status).HasRecoverableError()) << status;
  }
}

TEST(HttpResponse, ReadsHeadersInAnyCaseAndDecodesWhenAsked) {
  HttpResponse response(200, HttpHeaders::Parse("HTTP/1.1 200 a: b\r\ncontent-encoding: br\r\nno colon\r\n"
                                                "last-modified: Tue, 15 Nov 1994 18:12:31 GMT\r\n"
                                                "CONTENT-ENCODING:  GZIP \r\n\r\n"));
  response.SetOriginalBody(HttpEncoding::Encode("answer", "gzip"));
  EXPECT_EQ(response.GetHeaders().GetCount(), 2);
  EXPECT_EQ(response.GetBody(), "answer");
  EXPECT_EQ(response.GetLastModified(), "Tuesday, 15 November 1994 18:12:31 PM");

  HttpResponse unknown(200);
  unknown.AddHeader("Content-Encoding", "identity");
  unknown.SetOriginalBody("answer");
  EXPECT_THROW(unknown.GetBody(), Engine::FormatError);
}

}  // namespace
}  // namespace Quarrow::Network
